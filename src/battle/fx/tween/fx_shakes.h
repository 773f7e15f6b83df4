// Tweens that shake an object along `_force`, by `_balance` times its length. Frequencies are in radians.
#pragma once

#include "core/base/game_object.h"
#include "core/ui/tween/fx_base.h"
#include "engine/base/math.h"

namespace Vask {

// Shakes for as long as `_loop` is set.
class FxShakeLoop : public FxBase {
  COMPONENT(FxShakeLoop, FxBase)

  int _freqPerSec = 10;
  engine::Vec3 _force{0};
  float _balance = 0.9f;
  bool _loop = true;
  FIELDS(_freqPerSec, _force, _balance, _loop)

 protected:
  engine::Sequence OnExecute() override;
  engine::Sequence shakeAround(engine::Vec3 origin);
};

// Lifts the object, lets it hover, and lands it where it began.
class FxFlight : public FxShakeLoop {
  COMPONENT(FxFlight, FxShakeLoop)

  float _takeOffTime = 0.5f, _landingTime = 0.5f;
  engine::Vec3 _flightAltitude{0, 1, 0};
  FIELDS(_takeOffTime, _landingTime, _flightAltitude)

 protected:
  engine::Sequence OnBegin() override;
  engine::Sequence OnExecute() override;
  engine::Sequence OnEnd() override;

 private:
  engine::Vec3 _orgPos{0};
};

class FxDampingShake : public FxBase {
  COMPONENT(FxDampingShake, FxBase)

  float _totalTime = 3;
  int _frequency = 50;  // radians in the whole time
  engine::Vec3 _force{0};
  float _dampingValue = 0.9f;
  float _balance = 0.9f;
  bool _is2D = false;
  FIELDS(_totalTime, _frequency, _force, _dampingValue, _balance, _is2D)

 protected:
  engine::Sequence OnExecute() override;
};

}  // namespace Vask

// Shakes the scene's main camera each time it is enabled. It stores only its own offset, not the camera's position, so
// shakes may overlap, and an interrupted one leaves no offset behind.
class FxShakeCamera : public FxBase {
  COMPONENT(FxShakeCamera, FxBase)

  int _freqPerSec = 10;
  engine::Vec3 _force{0};
  float _balance = 0.9f;
  float _endTime = 1;  // seconds
  FIELDS(_freqPerSec, _force, _balance, _endTime)

  void onEnabled() override { Execute(); }
  void onDisabled() override;

 protected:
  engine::Sequence OnExecute() override;
  void shift(engine::Vec3 offset);  // sets this tween's offset from the camera's position

  GameObject shakeCamera;

 private:
  engine::Vec3 shifted{0};
};

// Shakes the camera of a battle, with decreasing strength. Elsewhere it does nothing.
class FxDampingShakeCamera : public FxShakeCamera {
  COMPONENT(FxDampingShakeCamera, FxShakeCamera)

  float _dampingValue = 0.5f;
  FIELDS(_dampingValue)

 protected:
  engine::Sequence OnExecute() override;
};
