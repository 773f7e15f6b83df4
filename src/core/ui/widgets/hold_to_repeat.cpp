#include "core/ui/widgets/hold_to_repeat.h"

#include "core/ui/widgets/press_setting_count_button.h"
#include "engine/scene/scene_object.h"
#include "engine/ui/button.h"

using namespace engine;

REGISTER(HoldToRepeat)

void HoldToRepeat::onPointerDown(const PointerEvent&) {
  stop();
  isHeld = true;
  repeating = start(PressSettingCountButton::TouchStart([this] { act(); }));  // acts at once
  if (!isHeld) repeating.stop();
}

void HoldToRepeat::stop() {
  isHeld = false;
  repeating.stop();
}

void HoldToRepeat::act() {
  if (const Ref<Button> button = object().get<Button>(); !button || button->isUsable()) callAll(action);
}
