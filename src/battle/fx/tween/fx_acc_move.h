// A move that begins at rest and becomes ever faster.
#pragma once

#include "battle/fx/tween/fx_base.h"
#include "engine/base/math.h"

class FxAccMove : public FxBase {
  COMPONENT(FxAccMove, FxBase)

  float _totalTime = 5;  // seconds of game time
  engine::Vec3 _startPos, _endPos;
  bool _is2D = false;  // places are anchored positions of the interface, else of the world
  FIELDS(_totalTime, _startPos, _endPos, _is2D)

 protected:
  engine::Sequence OnExecute() override;
};
