#include "core/ui/widgets/touch_panels.h"

#include "core/ui/variable_screen.h"
#include "engine/scene/scene_object.h"

using namespace engine;

REGISTER(TouchPanel)
REGISTER(Touch2End)
REGISTER(BackPanel)

void TouchPanel::onPointerDown(const PointerEvent&) {
  if (!coTouch.running()) TouchDown();
}

void TouchPanel::onPointerUp(const PointerEvent&) {
  TouchUp();
  std::exchange(coTouch, {}).stop();
}

void Touch2End::onPointerClick(const PointerEvent&) {
  if (obj) obj->setActive(false);
  object().setActive(false);
}

void BackPanel::onPointerDown(const PointerEvent&) { object().parent()->get<VariableScreen>()->Done(); }
