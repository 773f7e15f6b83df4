#include "battle/fx/tween/fx_extensions.h"

#include "battle/fx/tween/fx_controls.h"
#include "battle/fx/tween/fx_executors.h"
#include "core/ui/tween/fx_move.h"
#include "engine/scene/world.h"

using namespace engine;

namespace Vask {

namespace {

enum class Tween { Borrowed, Added };

// Runs a tween and removes itself when the tween ends or is interrupted.
struct TemporaryTween : FxExecutor {
  LOCAL_COMPONENT(TemporaryTween, FxExecutor)
  Tween tween = Tween::Borrowed;

  Sequence CoExecute() override {
    co_await FxExecutor::CoExecute();
    leave();
  }
  void onDisabled() override { leave(); }
  void leave() {
    if (tween == Tween::Added) destroy(_fx);
    destroy(Ref<Component>(this));
  }
};

SequenceHandle execute(const GameObject& obj, const Ref<FxBase>& fx, Tween tween) {
  const Ref<TemporaryTween> errand = obj->add<TemporaryTween>();
  errand->_fx = fx;
  errand->tween = tween;
  return errand->start(errand->CoExecute());
}

SequenceHandle move(const GameObject& obj, float totalTime, Vec3 startPos, Vec3 endPos) {
  const Ref<FxMove> fx = obj->add<FxMove>();
  fx->_totalTime = totalTime;
  fx->_startPos = startPos;
  fx->_endPos = endPos;
  return execute(obj, fx, Tween::Added);
}

}  // namespace

void FxExtensions::FxExecute(const GameObject& obj, const Ref<FxBase>& fx) { execute(obj, fx, Tween::Borrowed); }

void FxExtensions::MoveAToB(const GameObject& obj, float totalTime, Vec3 startPos, Vec3 endPos) {
  move(obj, totalTime, startPos, endPos);
}

void FxExtensions::Deactive(const GameObject& obj, float delay) {
  const Ref<FxDeactive> fx = obj->add<FxDeactive>();
  fx->_delay = delay;
  execute(obj, fx, Tween::Added);
}

Sequence FxExtensions::CoFxExecute(GameObject obj, Ref<FxBase> fx) { co_await execute(obj, fx, Tween::Borrowed); }

Sequence FxExtensions::CoMoveAToB(GameObject obj, float totalTime, Vec3 startPos, Vec3 endPos) {
  co_await move(obj, totalTime, startPos, endPos);
}

}  // namespace Vask
