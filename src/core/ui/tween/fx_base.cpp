#include "core/ui/tween/fx_base.h"

#include "engine/scene/clock.h"
#include "engine/scene/scene_object.h"

using namespace engine;

REGISTER(FxBase)

void FxBase::onCreated() {
  if (!_owner) _owner = object();
  Init();
}

Sequence FxBase::CoExecute() {
  co_await OnBegin();
  _execute = true;
  co_await OnExecute();
  co_await OnEnd();
}

Sequence FxBase::over(float totalTime, std::function<void(float)> show) {
  const double began = gameClock().gameTime;
  for (float share = 0; share < 1;) {
    co_await nextFrame();
    const auto elapsed = float(gameClock().gameTime - began);
    share = elapsed < totalTime ? elapsed / totalTime : 1;
    show(share);
  }
}
