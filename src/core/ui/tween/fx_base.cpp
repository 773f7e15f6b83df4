#include "core/ui/tween/fx_base.h"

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
