/*
 * Shows the title card from a pooled prefab, fills in the stage's name and fades the card out over
 * game time. PlayStartScene fades the title alone, while the two ending sequences fade the whole
 * card and then deactivate it.
 */
#include "battle/flow/stage_start_scene.h"

#include "battle/flow/current_battle.h"
#include "battle/flow/stage_hero_manager.h"
#include "battle/loading/battle_mode.h"
#include "core/assets/object_pool.h"
#include "data/tables/stage_data_script.h"
#include "engine/scene/clock.h"
#include "engine/scene/world.h"
#include "engine/ui/canvas.h"
#include "engine/ui/text.h"

using namespace engine;

REGISTER(StageStartScene)

namespace {

constexpr Vec3 barWay{0, 230, 0};  // the way of the bars out of the picture

}  // namespace

Ref<StageStartScene> StageStartScene::show(const GameObject& parent) {
  return copy(ObjectPool::Instance()->loadingprefabs->getPrefab("StageStartScene"), parent)->get<StageStartScene>();
}

void StageStartScene::onStarted() {
  if (const auto stage = StageDataScript::GET(battleMode().stage)) title->get<Text>()->setText(stage->Name);
}

Sequence StageStartScene::PlayStartScene() { return FadeOut(title); }

Sequence StageStartScene::PlayEndStartScene() {
  // Started without waiting, so the bars slide while the card fades.
  start(Move());
  co_await EndStartScene();
}

Sequence StageStartScene::EndStartScene() {
  // Called before the fade is awaited, so that the heroes come in behind the vanishing card.
  battle::heroes()->playHeroScene();
  co_await FadeOut(object());
  object().setActive(false);
}

// Move and FadeOut take a second each.
Sequence StageStartScene::Move() {
  const Vec3 upper = up->localPosition(), lower = down->localPosition();
  for (float t = 0; t < 1;) {
    t += gameClock().frameTime;
    up->setLocalPosition(lerp(upper, upper + barWay, t));
    down->setLocalPosition(lerp(lower, lower - barWay, t));
    co_await nextFrame();
  }
}

Sequence StageStartScene::FadeOut(GameObject g) {
  const Ref<CanvasGroup> group = g->getOrAdd<CanvasGroup>();
  for (float t = 0; t < 1;) {
    t += gameClock().frameTime;
    // The last step usually takes t past 1; the clamp makes alpha end at exactly 0.
    group->alpha = 1 - clamp01(t);
    co_await nextFrame();
  }
}
