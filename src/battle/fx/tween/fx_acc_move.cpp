#include "battle/fx/tween/fx_acc_move.h"

#include "engine/scene/clock.h"
#include "engine/scene/scene_object.h"
#include "engine/ui/rectangle.h"

using namespace engine;

REGISTER(FxAccMove)

Sequence FxAccMove::OnExecute() {
  const double began = gameClock().gameTime;
  while (true) {
    const float part = clamp01(float(gameClock().gameTime - began) / _totalTime);
    const Vec3 place = _startPos + (_endPos - _startPos) * (part * part);
    if (_is2D)
      _owner->rectangle()->setAnchoredPosition(Vec2(place));
    else
      _owner->setPosition(place);
    if (part == 1) break;
    co_await nextFrame();
  }
}
