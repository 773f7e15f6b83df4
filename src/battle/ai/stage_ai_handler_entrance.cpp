// StageAIHandler: starting and pausing all units, and how a unit enters and leaves the fight.
#include <algorithm>

#include "battle/ai/battle_target_manager.h"
#include "battle/ai/extension_ai_handler.h"
#include "battle/ai/stage_ai_handler.h"
#include "battle/boss/parts_animation_handler.h"
#include "battle/commands/life_commands.h"
#include "battle/flow/current_battle.h"
#include "battle/flow/mob_appear_direction.h"
#include "battle/flow/stage_hero_manager.h"
#include "battle/flow/stage_play_controller.h"
#include "battle/fx/floating_number.h"
#include "battle/fx/fx_effect.h"
#include "battle/fx/shadow_script.h"
#include "battle/hud/hero_state_manager.h"
#include "battle/loading/battle_mode.h"
#include "battle/numbers/hero_battle_data.h"
#include "battle/numbers/stage_unit_status.h"
#include "battle/story/event_scene_handler.h"
#include "battle/units/stage_unit_controller.h"
#include "core/assets/object_pool.h"
#include "data/tables/stage_unit_script.h"
#include "engine/scene/clock.h"
#include "engine/scene/world.h"

using namespace engine;

namespace {

constexpr float gameCameraDelay = 2;  // seconds after the first wave has begun
constexpr float exitDistance = 10;

template <class Act>
void forEach(const Units& units, const Act& act) {
  for (const GameObject& each : units)
    if (StageAIHandler* ai = StageAIHandler::of(each)) act(*ai);
}

template <class Act>
void forBlueTeam(bool isIncludeSummon, const Act& act) {
  Units team;
  if (battle::units()) battle::units()->GetBlueTeam(isIncludeSummon, team);
  forEach(team, act);
}

void pauseAll(bool isPause) {
  Units all;
  if (battle::units()) battle::units()->getAll(true, all);
  forEach(all, [&](StageAIHandler& ai) { ai.isPause = isPause; });
}

void setHeroManagerPaused(bool isPause) {
  if (battle::heroes()) battle::heroes()->isAllPause = isPause;
}

bool isAlive(const GameObject& unit) {
  const StageAIHandler* ai = StageAIHandler::of(unit);
  return ai && !ai->status->isDie();
}

}  // namespace

// ---- All units

void StageAIHandler::startAllAI() {
  const Ref<StagePlayController> play = battle::play();
  play->isEvent = false;
  play->isEventEnd = true;
  startAllAINextEvent();
  if (battle::hub()->stageEvent && !battle::units()->isExistBoss()) play->StartHeroInBattleEvent();
}

void StageAIHandler::startAllAINextEvent() {
  const Ref<StagePlayController> play = battle::play();
  play->resumeBuffTimer();
  if (!battleMode().isDuel) MoveMobs();
  play->StartHeroAI();
  play->playGameCamera(gameCameraDelay);
}

void StageAIHandler::MoveMobs() {
  const Ref<StagePlayController> play = battle::play();
  Units mobs;
  play->MoveMobsStartAI(battle::units()->getInvisibleMobs(mobs, false));

  float lastDelay = 0;
  forEach(mobs, [&](StageAIHandler& mob) {
    if (mob.isStartMobMove) return;
    if (mob.unit->kind == Unit::KIND::BOSS && battleMode().isDefence) {
      battle::units()->boss = mob.object();
      return play->StartBossAI();
    }
    mob.startMobMove();
    mob.isPause = false;
    lastDelay = std::max(lastDelay, mob.Delay);
  });

  constexpr auto occasion = StageEventScript::SECTION_KIND::START_LAST_MOB_APPEAR;
  const Ref<EventSceneHandler> stories = battle::hub()->stageEvent;
  if (stories && stories->isEventExist(play->wave(), occasion))
    stories->PlayEventDelay(play->wave(), occasion, lastDelay, false);
}

void StageAIHandler::startHeroAI() {
  forBlueTeam(true, [](StageAIHandler& ai) { ai.startAI(); });
}

void StageAIHandler::pauseHeroAI() {
  forBlueTeam(true, [](StageAIHandler& ai) {
    ai.isPause = true;
    ai.aniHandler->playIdle();
  });
  setHeroManagerPaused(true);
}

void StageAIHandler::resumeHeroAI() {
  forBlueTeam(true, [](StageAIHandler& ai) { ai.isPause = false; });
  setHeroManagerPaused(false);
}

void StageAIHandler::pauseAllAI() { pauseAll(true); }
void StageAIHandler::resumeAllAI() { pauseAll(false); }

void StageAIHandler::setHeroIdle() {
  forBlueTeam(false, [](StageAIHandler& ai) { ai.aniHandler->SetIdleStateInEvent(); });
}

// ---- The entrance

void StageAIHandler::SetData(int wave, float delay, int startDis, bool preloading) {
  placeWave = wave;
  Delay = delay;
  StartDistance = startDis;
  isPreLoading = preloading;
}

void StageAIHandler::SetParabolicValue(float paraD, float paraH, float paraT) {
  isParabolic = true;
  parabolicD = paraD;
  parabolicH = paraH;
  parabolicT = paraT;
}

void StageAIHandler::setDeactiveDelay(float seconds) { after(seconds, &StageAIHandler::setDeactive); }

void StageAIHandler::setDeactive() {
  object().setActive(false);
  if (const Ref<HeroStateManager> gauge = object().get<HeroStateManager>()) gauge->TurnOffHP();
}

void StageAIHandler::startMobMove() {
  if (std::exchange(isStartMobMove, true)) return;
  after(Delay, &StageAIHandler::playMobMove);
}

void StageAIHandler::playMobMove() {
  using Way = MobAppearDirection;
  const auto enter = [this](Way::DIRECTION_KIND kind, Way::AppearValue value) {
    start(battle::hub()->mobAppearDirection->StartAppearDirection(kind, object(), value, isPreLoading));
  };
  isPause = false;
  mobMoveStartSetting();
  if (isFenceGroup) return enter(Way::FENCE, {});
  if (IsSpecialMove) return enter(unit->GetSpecialMoveDirection(), {});
  if (isJump) return enter(Way::FALL, {.dist = float(StartDistance)});
  if (isParabolic) return enter(Way::PARABOLIC, {.dist = parabolicD, .height = parabolicH, .time = parabolicT});
  if (Unit::isMovableKind(unit->kind))
    return enter(Way::MOVE, {.speed = battleData->GetMovingSpeed(), .dist = float(StartDistance)});
  mobMoveEndSetting();
  startAI();
}

void StageAIHandler::mobMoveStartSetting() {
  if (const Ref<PartsAnimationHandler> part = as<PartsAnimationHandler>(aniHandler); part && part->isDiePart) return;
  object().setActive(true);
  if (!extensionAI) setUp();
  StartAIEvent();
  stopMoveToTargetPhycis();
  aniHandler->SetCollider(false);
  StartShadow();
}

void StageAIHandler::mobMoveEndSetting() {
  addMobsList();
  StartHP();
  aniHandler->SetCollider(true);
}

void StageAIHandler::addMobsList() {
  if (std::exchange(isAddMobsList, true)) return;
  aniHandler->SetCollider(true);
  if (Unit::isAttackableKind(unit->kind)) forBlueTeam(false, [](StageAIHandler& ai) { ai.retargeting(); });
}

void StageAIHandler::StartHP() {
  status->setInitialHP();
  if (const Ref<HeroStateManager> gauge = object().get<HeroStateManager>()) gauge->TurnOnHP();
  StartShadow();
}

void StageAIHandler::StartShadow() {
  if (const Ref<ShadowScript> shadow = object().get<ShadowScript>()) shadow->TurnOnShadow();
}

void StageAIHandler::StartMobItem() {
  if (const GameObject effect = battle::hub()->AppearEffect) {
    const GameObject shown = copy(effect, Place{object().position()});
    if (const Ref<FxEffect> fx = shown->get<FxEffect>(); fx && fx->_totalTime != 0) destroyAfter(shown, fx->_totalTime);
  }
  forEach(enemiesOf(object()), [](StageAIHandler& ai) { ai.retargeting(); });
}

// ---- Skills on a timer, and exits

// Always plays the fixed skill, whichever skill slot has the timer.
Sequence StageAIHandler::PlayAutoSkill(float interval) {
  while (true) {
    co_await seconds(interval);
    const BattleUnit* record = battle::units()->FindBattleUnit(object());
    if (!isAIStart || isEnd_ || status->isDie() || !record || !record->IsInWave(battle::play()->wave())) co_return;
    aniHandler->playFixSKill();
  }
}

void StageAIHandler::PlayAutoSkillMobStop() {
  setHeroEnd();
  isAIStart = false;
  if (aniHandler) aniHandler->SetCollider(false);
}

Sequence StageAIHandler::PlayLineOutMobOut() {
  PlayAutoSkillMobStop();
  const float speed = aniHandler ? aniHandler->getMovingDistance() : 0;
  if (speed > 0 && object().localPosition().z > 0) object().setLocalRotation(noRotation);
  for (float walked = 0; speed > 0 && walked < exitDistance;) {
    const float step = speed * gameClock().frameTime;
    aniHandler->playDoMove(battleData->GetMovingSpeed());
    object().setLocalPosition(object().localPosition() + object().forward() * step);
    walked += step;
    co_await nextFrame();
  }
  destroy(GameObject(object()));
}

// ---- Misses

void StageAIHandler::playMiss() {
  if (!AddEvadeCount() || !object().active() || !battle::hub()) return;
  const GameObject word = ObjectPool::Instance()->doInstantiate(battle::hub()->FxNumberMiss);
  if (!word) return;
  word->setParent(battle::hub()->getEffect2dDamageParent(true));
  word->get<MissFontHandler>()->Show(object());
}

bool StageAIHandler::AddEvadeCount() {
  if (!extensionAI || !isAlive(extensionAI->beforeTarget)) return false;
  Command::send(object(), commands::Stat{.which = StageUnitStatus::COMMON_NOT_ACCURACY_COUNT, .amount = 1});
  if (isAlive(target))
    Command::send(target, commands::Stat{.which = StageUnitStatus::COMMON_DAMAGE_EVADE_COUNT, .amount = 1});
  return true;
}
