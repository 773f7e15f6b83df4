// Tweens that swing an object to and fro along `_force`, by `_balance` times its length. Frequencies are radians.
#pragma once

#include "core/base/game_object.h"
#include "core/ui/tween/fx_base.h"
#include "engine/base/math.h"

namespace Vask {

// For as long as `_loop` is set.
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

// Takes off, hovers, and lands where it began.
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

// Dies down.
class FxDampingShake : public FxBase {
  COMPONENT(FxDampingShake, FxBase)

  float _totalTime = 3;
  int _frequency = 50;  // in all that time
  engine::Vec3 _force{0};
  float _dampingValue = 0.9f;
  float _balance = 0.9f;
  bool _is2D = false;
  FIELDS(_totalTime, _frequency, _force, _dampingValue, _balance, _is2D)

 protected:
  engine::Sequence OnExecute() override;
};

}  // namespace Vask

// Shakes the scene's main camera each time it is enabled. It remembers no place, only what it has added: so shakes may
// overlap, and one that is cut off leaves nothing behind.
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
  void shift(engine::Vec3 offset);  // from the camera's place

  GameObject shakeCamera;

 private:
  engine::Vec3 shifted{0};
};

// The same for the camera of a battle, dying down. Elsewhere it does nothing.
class FxDampingShakeCamera : public FxShakeCamera {
  COMPONENT(FxDampingShakeCamera, FxShakeCamera)

  float _dampingValue = 0.5f;
  FIELDS(_dampingValue)

 protected:
  engine::Sequence OnExecute() override;
};
