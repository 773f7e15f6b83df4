// Tweens that move their owner: in the world, or with `_is2D` by its anchored position in the interface.
#pragma once

#include <optional>

#include "core/base/game_object.h"
#include "core/ui/tween/fx_base.h"
#include "engine/base/math.h"

// An object's position, in the world or in the interface; nullopt if there is no object, or with `is2D` if it isn't
// part of the interface.
std::optional<engine::Vec3> placeOf(const GameObject& owner, bool is2D);
void setPlace(const GameObject& owner, bool is2D, engine::Vec3 place);

// Moves at constant speed.
class FxMove : public FxBase {
  COMPONENT(FxMove, FxBase)

  float _totalTime = 5;  // seconds of game time
  engine::Vec3 _startPos{0}, _endPos{0};
  bool _is2D = false;
  FIELDS(_totalTime, _startPos, _endPos, _is2D)

  static engine::Sequence Move(engine::Vec3 startPos, engine::Vec3 endPos, float totalTime, GameObject owner,
                               bool is2D);

 protected:
  engine::Sequence OnExecute() override { return Move(_startPos, _endPos, _totalTime, _owner, _is2D); }
};

// Accelerates from rest.
class FxAccMove : public FxMove {
  COMPONENT(FxAccMove, FxMove)

 protected:
  engine::Sequence OnExecute() override;
};

namespace Vask {

// Moves from one object's position to that of another, as they are when the tween starts.
class FxMoveWithTransform : public FxBase {
  COMPONENT(FxMoveWithTransform, FxBase)

  float _totalTime = 5;
  GameObject _startMarker, _endMarker;
  bool _is2D = false;
  FIELDS(_totalTime, _startMarker, _endMarker, _is2D)

 protected:
  engine::Sequence OnExecute() override;
};

// Lets an element of the interface drop by `_force`, and bounce lower each time.
class FxBound : public FxBase {
  COMPONENT(FxBound, FxBase)

  float _totalTime = 3;
  int _frequency = 3;  // half the number of bounces within _totalTime
  float _dampingValue = 0.9f;
  float _force = 10;
  FIELDS(_totalTime, _frequency, _dampingValue, _force)

 protected:
  engine::Sequence OnExecute() override;
};

}  // namespace Vask
