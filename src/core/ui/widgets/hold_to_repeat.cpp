#include "core/ui/widgets/hold_to_repeat.h"

#include "engine/scene/scene_object.h"
#include "engine/ui/button.h"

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
  isHeld = true;
  // Calls `act` at once, which may call `stop`.
  repeating = start(PressSettingCountButton::TouchStart([this] { act(); }));
  if (!isHeld) repeating.stop();
}

void HoldToRepeat::stop() {
  isHeld = false;
  repeating.stop();
}

void HoldToRepeat::act() {
  if (const Ref<Button> button = object().get<Button>(); !button || button->isUsable()) callAll(action);
}
