/*
 * Computes a shake offset from the elapsed time and applies it in one of two ways. The object
 * shakes remember a resting position, write that position plus the offset, and return to it. The
 * camera shakes go through `shift`, which moves the camera only by the change in offset. FxFlight
 * needs its OnBegin to run before its OnEnd, because the landing uses the position stored there.
 */
#include "battle/fx/tween/fx_shakes.h"

#include <utility>

#include "battle/flow/current_battle.h"
#include "battle/fx/camera_manager.h"
#include "battle/fx/fx_effect_util.h"
#include "battle/fx/tween/fx_extensions.h"
#include "core/base/mathfx.h"
#include "core/ui/tween/fx_move.h"
#include "engine/scene/clock.h"
#include "engine/scene/scene_object.h"
#include "engine/view/camera.h"

using namespace engine;

REGISTER(Vask::FxShakeLoop)
REGISTER(Vask::FxFlight)
REGISTER(Vask::FxDampingShake)
REGISTER(FxShakeCamera)
REGISTER(FxDampingShakeCamera)

namespace Vask {

Sequence FxShakeLoop::OnExecute() {
  const Vec3 origin = _owner->position();
  co_await shakeAround(origin);
  _owner->setPosition(origin);
}

Sequence FxShakeLoop::shakeAround(Vec3 origin) {
  for (float elapsed = 0;; elapsed += gameClock().frameTime) {
    _owner->setPosition(origin + Mathfx::Shake(_force, elapsed * float(_freqPerSec), _balance));
    // Tested after each placement, so clearing `_loop` ends a running shake. The callers deal with
    // the offset that is left.
    if (!_loop) break;
    co_await nextFrame();
  }
}

Sequence FxFlight::OnBegin() {
  _orgPos = _owner->position();
  return FxExtensions::CoMoveAToB(_owner, _takeOffTime, _orgPos, _orgPos + _flightAltitude);
}

Sequence FxFlight::OnExecute() { return shakeAround(_owner->position()); }

// Starts from the current position, since the hover may end at an offset from its centre.
Sequence FxFlight::OnEnd() { return FxExtensions::CoMoveAToB(_owner, _landingTime, _owner->position(), _orgPos); }

Sequence FxDampingShake::OnExecute() {
  const std::optional<Vec3> origin = placeOf(_owner, _is2D);
  if (!origin) return {};
  return over(_totalTime, [this, origin](float share) {
    const Vec3 offset = Mathfx::DampingShake(_force, share * float(_frequency), _dampingValue, _balance);
    setPlace(_owner, _is2D, share < 1 ? *origin + offset : *origin);
  });
}

}  // namespace Vask

Sequence FxShakeCamera::OnExecute() {
  if (!Camera::main()) return {};
  shakeCamera = Camera::main()->object();
  return over(_endTime, [this](float share) {
    shift(share < 1 ? Mathfx::Shake(_force, share * _endTime * float(_freqPerSec), _balance) : Vec3(0));
  });
}

void FxShakeCamera::onDisabled() {
  // Stops the running shake first; a later step would otherwise move the camera again after its
  // offset was removed.
  stopAll();
  shift(Vec3(0));
}

void FxShakeCamera::shift(Vec3 offset) {
  // Stores the new offset and subtracts the old one: going from 2 to -1 along an axis moves the
  // camera by -3.
  const Vec3 change = offset - std::exchange(shifted, offset);
  if (shakeCamera) shakeCamera->setLocalPosition(shakeCamera->localPosition() + change);
}

Sequence FxDampingShakeCamera::OnExecute() {
  const Ref<CameraManager> rig = battle::camera();
  if (!rig || !FxEffectUtil::IsCameraShaken()) return {};
  shakeCamera = rig->mainCameraObject;
  return over(_endTime, [this](float share) {
    const float angle = share * _endTime * float(_freqPerSec);
    shift(share < 1 ? Mathfx::DampingShake(_force, angle, _dampingValue, _balance) : Vec3(0));
  });
}
