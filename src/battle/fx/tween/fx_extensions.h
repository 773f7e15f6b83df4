// Runs tweens on an object from code. Components that are added for this are removed when the tween has ended.
#pragma once

#include "core/base/game_object.h"
#include "core/ui/tween/fx_base.h"
#include "engine/base/math.h"

namespace Vask {

struct FxExtensions {
  static void FxExecute(const GameObject& obj, const engine::Ref<FxBase>& fx);
  static void MoveAToB(const GameObject& obj, float totalTime, engine::Vec3 startPos, engine::Vec3 endPos);
  static void Deactive(const GameObject& obj, float delay);

  // Like FxExecute and MoveAToB, but as sequences that the caller can await.
  static engine::Sequence CoFxExecute(GameObject obj, engine::Ref<FxBase> fx);
  static engine::Sequence CoMoveAToB(GameObject obj, float totalTime, engine::Vec3 startPos, engine::Vec3 endPos);
};

}  // namespace Vask
