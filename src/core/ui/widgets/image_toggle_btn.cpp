#include "core/ui/widgets/image_toggle_btn.h"

#include "core/ui/tween/fx_move.h"
#include "engine/scene/scene_object.h"
#include "engine/ui/rectangle.h"

using namespace engine;

REGISTER(ImageToggleBtn)

void ImageToggleBtn::OnOff(bool isOn) {
  if (_isMoving) return;
  _isMoving = true;
  const Vec2 from = knobPlace();
  _isOn = isOn;
  showState();
  move->_startPos = Vec3(from, 0);
  move->_endPos = Vec3(knobPlace(), 0);
  move->_totalTime = _moveTime;
  move->Execute();
  start(arrive());
  callAll(change);
}

Sequence ImageToggleBtn::arrive() {
  co_await seconds(_moveTime);
  _isMoving = false;
}

void ImageToggleBtn::noMoveEffectSwitch() {
  _isOn = !_isOn;
  settle();
}

// Ends any running animation.
void ImageToggleBtn::settle() {
  move->stopAll();
  stopAll();
  _isMoving = false;
  showState();
  toggleBtn->rectangle()->setAnchoredPosition(knobPlace());
}

void ImageToggleBtn::showState() const {
  on->setActive(_isOn);
  off->setActive(!_isOn);
}

// The knob's position, relative to the left end of the track.
Vec2 ImageToggleBtn::knobPlace() const {
  return {_isOn ? btn->rectangle()->width() - toggleBtn->rectangle()->width() : 0, 0};
}
