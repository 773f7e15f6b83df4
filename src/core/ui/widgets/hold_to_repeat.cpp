#include "core/ui/widgets/hold_to_repeat.h"

#include "engine/scene/scene_object.h"
#include "engine/ui/button.h"
#include "engine/ui/clicks.h"

using namespace engine;

REGISTER(HoldToRepeat)

Sequence PressSettingCountButton::TouchStart(std::function<void()> action) {
  action();
  for (float delay = touchDelay;; delay = touchActionDelay) {
    co_await seconds(delay);
    action();
  }
}

void HoldToRepeat::onPointerDown(const PointerEvent&) {
  stop();
  cancelClick();
  const bool isUsed = isUsable();
  repeating = start(PressSettingCountButton::TouchStart([this] { act(); }));
  if (isUsed) onControlClicked()();
}

bool HoldToRepeat::isUsable() const {
  const Ref<Button> button = object().get<Button>();
  return !button || button->isUsable();
}

void HoldToRepeat::act() {
  if (isUsable()) callAll(action);
}
