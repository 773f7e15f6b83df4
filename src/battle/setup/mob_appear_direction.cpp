#include "battle/setup/mob_appear_direction.h"

#include <cmath>

#include "battle/ai/running_battle.h"
#include "battle/ai/stage_ai_handler.h"
#include "battle/ai/stage_unit_controller.h"
#include "battle/boss/super_monster_controller.h"
#include "battle/buffs/stage_unit_status.h"
#include "battle/fx/camera_manager.h"
#include "battle/setup/flow/stage_play_controller.h"
#include "battle/units/stage_animation_handler.h"
#include "data/tables/stage_unit_script.h"
#include "engine/scene/clock.h"

using namespace engine;

REGISTER(MobAppearDirection)

namespace {

using Handler = Ref<StageAIHandler>;

constexpr float dropSeconds = 0.35f;
constexpr float fenceDelay = 0.5f;  // seconds after its fall
constexpr float longestWalk = 40;   // who faces away from the battle would never get there

bool isInBattle(const Handler& ai) { return running::play()->IsInSectionRange(ai->object().localPosition()); }

Sequence walk(Handler ai, MobAppearDirection::AppearValue value) {
  SceneObject& unit = ai->object();
  const auto hasArrived = [&](float walked) {
    return value.dist > 0 ? walked >= value.dist : isInBattle(ai) || walked >= longestWalk;
  };
  for (float walked = 0; !hasArrived(walked) && ai->aniHandler->getMovingDistance() > 0;) {
    const float step = ai->aniHandler->getMovingDistance() * gameClock().frameTime;
    ai->aniHandler->playMove(value.speed);
    unit.setLocalPosition(unit.localPosition() + unit.forward() * step);
    walked += step;
    if (isInBattle(ai)) ai->addMobsList();
    co_await nextFrame();
  }
}

Sequence Move(Handler ai, MobAppearDirection::AppearValue value, bool isPreLoading) {
  ai->aniHandler->SetVelocityZero();
  if (const Ref<SuperMonsterController> body = ai->object().get<SuperMonsterController>();
      body && ai->unit->kind == Unit::KIND::SUPERMONSTER)
    body->SetDeathParts();

  if (ai->unit->kind == Unit::KIND::BOSS) {  // the camera comes to the boss
    const Ref<CameraManager> camera = FactoryManager::Instance()->CameraManager;
    while (camera && camera->cameraNotUpdate) co_await nextFrame();
    running::play()->StartHeroInBattleEvent();
    co_return;
  }
  if (!isPreLoading && ai->aniHandler->aniCome) {
    co_await seconds(ai->aniHandler->playComeScale(0));
    if (isInBattle(ai)) co_return;
  }
  co_await walk(ai, value);
}

// To a place on the ground, over an arc of that height.
Sequence fly(Handler ai, Vec3 way, float height, float time) {
  SceneObject& unit = ai->object();
  const Vec3 from = unit.localPosition(), to = (from + way) * Vec3(1, 0, 1);
  for (float flown = 0; flown < time; flown += gameClock().frameTime) {
    unit.setLocalPosition(engine::lerp(from, to, flown / time) + axis::up * (std::sin(flown / time * pi) * height));
    co_await nextFrame();
  }
  unit.setLocalPosition(to);
}

Sequence WaitFenceDeath(Handler ai) {
  ai->StartHP();
  const Handler fence = StageAIHandler::of(running::units()->GetFence(ai->object()));
  if (!fence) co_return;
  fence->aniHandler->StartFenceDeath();
  while (fence && !fence->status->isDie()) co_await nextFrame();
  co_await seconds(fenceDelay);
}

Sequence entrance(MobAppearDirection::DIRECTION_KIND kind, const Handler& ai,
                  const MobAppearDirection::AppearValue& value, bool isPreLoading) {
  switch (kind) {
    case MobAppearDirection::MOVE: return Move(ai, value, isPreLoading);
    case MobAppearDirection::FALL:
    case MobAppearDirection::VINE: return fly(ai, Vec3(0), 0, dropSeconds);
    case MobAppearDirection::PARABOLIC: return fly(ai, ai->object().forward() * value.dist, value.height, value.time);
    case MobAppearDirection::FENCE: return WaitFenceDeath(ai);
    default: return {};
  }
}

}  // namespace

Sequence MobAppearDirection::StartAppearDirection(DIRECTION_KIND kind, GameObject unit, AppearValue value,
                                                  bool isPreLoading) {
  const Handler ai = StageAIHandler::of(unit);
  co_await entrance(kind, ai, value, isPreLoading);
  if (ai->status->isDie() && ai->isAddMobsList) co_return;  // struck down on its way in
  ai->aniHandler->playIdle();
  ai->mobMoveEndSetting();
  ai->startAI();
}
