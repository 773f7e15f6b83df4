// Death and revival. While a unit's death is handled, it can cause the deaths of others and the end of the battle, and
// the unit's object can be destroyed.
#include <cmath>

#include "battle/ai/battle_target_manager.h"
#include "battle/ai/skill_range_manager.h"
#include "battle/ai/stage_ai_handler.h"
#include "battle/buffs/condition_buff_manager.h"
#include "battle/buffs/stage_buff_handler.h"
#include "battle/commands/life_commands.h"
#include "battle/commands/movement_commands.h"
#include "battle/flow/current_battle.h"
#include "battle/flow/stage_play_controller.h"
#include "battle/fx/camera_manager.h"
#include "battle/hud/battle_actor.h"
#include "battle/hud/hero_state_manager.h"
#include "battle/interaction/interaction_manager.h"
#include "battle/loading/battle_mode.h"
#include "battle/loading/factory_manager.h"
#include "battle/numbers/stage_unit_status.h"
#include "battle/sound/sound_handler.h"
#include "battle/story/event_scene_handler.h"
#include "battle/units/actor_states.h"
#include "battle/units/stage_animation_handler.h"
#include "battle/units/stage_unit_controller.h"
#include "core/assets/object_pool.h"
#include "data/tables/buff_kind.h"
#include "data/tables/stage_unit_script.h"

using namespace engine;
using enum Unit::BUFF_KIND;
using Actor = StageAnimationHandler::Actor;
using PlayMode = StageAnimationHandler::PlayMode;

namespace {

// Durations in seconds.
constexpr float deathWithoutClip = 1.4f;
constexpr float summonDeathWithoutClip = 1;
constexpr float effectTime = 2;

bool isSummon(const StageAIHandler& ai) { return ai.isBlueSummon || ai.isRedSummon; }

void gauge(const StageAnimationHandler& unit, void (HeroStateManager::*operation)()) {
  if (const Ref<HeroStateManager> manager = unit.object().get<HeroStateManager>()) (*manager.*operation)();
}

void halt(StageAnimationHandler& unit) {
  unit.aihandler->stopMoveToTargetPhycis();
  unit.SetVelocityZero();
  if (unit.script->kind != Unit::KIND::INTERACTION) unit.SetCollider(false);
}

void playDeath(StageAnimationHandler& unit) {
  if (!unit.aniDeath) return;
  unit.aniDeath->speed = 1;
  unit.aniDeath->wrap = Wrap::hold;
  const bool isDown = unit.aniDown && unit.aniDown->enabled;
  if (isDown) {  // dies on the ground, instead of standing up only to fall
    const float lies = unit.GetDownEventTime("DownLoopFrameStart");
    if (lies > 0) unit.aniDown->time = unit.timeInFall();
    unit.aniDown->speed = unit.aniDown->time < lies ? 1 : 0;
  }
  unit.PlayAnimation(unit.aniDeath, isDown ? PlayMode::SameLayer : PlayMode::All);
  unit.soundHandler->Death(*unit.herodata);
}

void PlayDeathDamage(StageAnimationHandler& unit) {
  if (!unit.buffHandler->getBuffExist(BUFF_DEATH_DAMAGE)) return;
  Units victims;
  unit.aihandler->getExplosionTarget(victims);
  for (const Actor& victim : victims)
    if (StageAnimationHandler* other = StageAnimationHandler::of(victim)) other->doExplosionDamageEvent(unit.object());
}

// Reports a death that may end the battle. Deaths of the player's heroes are reported later, when they leave the field.
void reportDeath(StageAnimationHandler& unit) {
  const bool onlyBossCounts = battleMode().isRaid;
  if (unit.script->kind == Unit::KIND::NPC)
    unit.CheckGameEnd(true);
  else if (unit.aihandler->IsRedTeam() && (!onlyBossCounts || unit.IsSuperMonster()))
    unit.CheckGameEnd(false);
}

void startBossDeathStory(const StageAnimationHandler& unit) {
  constexpr auto occasion = StageEventScript::SECTION_KIND::DIE_BOSS;
  const Ref<StagePlayController> battle = battle::play();
  if (unit.script->kind != Unit::KIND::BOSS || !battle) return;
  battle->bossDiePos = unit.object().position();  // the story may place a unit there
  const Ref<EventSceneHandler> stories = unit.resourcemanager->stageEvent;
  if (stories && stories->isEventExist(battle->wave(), occasion)) stories->PlayEvent(battle->wave(), occasion);
}

void creditKill(const Actor& killer) {
  if (const StageAIHandler* ai = StageAIHandler::of(killer)) ai->status->UpdateKillCount();
}

void applyDeathDamage(StageAnimationHandler& unit) {
  unit.resourcemanager->skillrangemanager->RemoveRange(unit.object());
  PlayDeathDamage(unit);
}

void count(const Actor& witness, void (ConditionBuffManager::*counter)()) {
  const StageAnimationHandler* other = StageAnimationHandler::of(witness);
  if (other && other->conditionBuff) (*other->conditionBuff.*counter)();
}

// Informs the other units: friends may be healed by the death, and buffs on both sides may count it.
void applyDeathToOthers(StageAnimationHandler& unit, const Actor& killer) {
  unit.conditionBuff->RefreshConditionBuff();
  const Actor dead = unit.object();
  const BattleTargetManager& teams = *unit.resourcemanager->targetmanager;
  const float legacy = unit.buffHandler->getBuffValue(BUFF_DEATH_GIVE_HP);
  const bool isWholePercent = unit.GetNowState() == ActorState::DEATH_DEALY;

  Units witnesses;
  teams.getOurTeam(dead, witnesses);
  for (const Actor& member : witnesses) {
    const StageAIHandler* ai = StageAIHandler::of(member);
    if (!ai) continue;
    const float percent = legacy + ai->buffHandler->getBuffValue(BUFF_GET_REGEN_HP_TEAM_DIE);
    if (percent > 0) ai->aniHandler->playRegenHPRate(isWholePercent ? std::trunc(percent) : percent);
    count(member, &ConditionBuffManager::IncConditionJCount);
  }
  if (dead) teams.getEnemyTeam(dead, witnesses);
  for (const Actor& witness : witnesses) count(witness, &ConditionBuffManager::IncConditionGCount);
  count(killer, &ConditionBuffManager::IncConditionHCount);
}

void dropBuff(const StageAnimationHandler& unit) {
  const StageUnitScript& row = *unit.script;
  if (!Unit::isAttackableKind(row.kind) || !unit.aihandler->IsRedTeam() || !row.IsHaveDropBuff()) return;
  Units team;
  unit.resourcemanager->unitController->GetBlueTeam(false, team);
  for (const Actor& member : team)
    if (const StageAIHandler* ai = StageAIHandler::of(member)) ai->buffHandler->addActiveBuff(row.drop_buff, nullptr);
}

// Returns the killer's hero; for a summoned unit, that of its owner.
SharedRef<HeroData> heroBehind(const Actor& killer) {
  const StageAIHandler* ai = StageAIHandler::of(killer);
  if (ai && isSummon(*ai)) ai = StageAIHandler::of(ai->summonOwner);
  return ai ? ai->status->herodata : nullptr;
}

void showFall(StageAnimationHandler& unit, const Actor& killer) {
  FactoryManager::Instance()->OnPlaySlowDeath(unit, heroBehind(killer));
  if (Unit::isHeroDirectionKind(unit.script->kind) && !unit.aihandler->isBlueSummon)
    battle::camera()->playHeroDieEffect(int(unit.script->race), unit.aihandler->IsBlueTeam());
}

Sequence fall(StageAnimationHandler& unit, Actor killer) {
  if (unit.aniDeath) {
    playDeath(unit);
    dropBuff(unit);
    unit.resourcemanager->buffmanager->removeAllBuff(unit.object());
    showFall(unit, killer);
  }
  if (unit.battleActor) unit.battleActor->PlayDie();
  co_await seconds(unit.aniDeath ? unit.aniDeath->length() : deathWithoutClip);
  unit.setDeathEffect();
  if (unit.GetNowState() == ActorState::DEATH_DEALY && unit.aniDeath)
    unit.resourcemanager->unitController->addBlueDie(unit.object());
}

void showWhereItIs(const SceneObject& unit, const char* name) {
  const Ref<ObjectPool> pool = ObjectPool::Instance();
  const Actor effect = pool->doInstantiate(pool->loadingprefabs->getPrefab(name));
  if (!effect) return;
  effect->setParent(unit.parent());
  effect->setLocalScale(Vec3(1));
  effect->setLocalPosition(unit.localPosition());
  pool->doDestroy(effect, effectTime);
}

// The death of a summoned unit. Unlike other deaths, it triggers no buffs of other units.
Sequence dismiss(StageAnimationHandler& unit) {
  const bool isBomb = unit.script->bomb == Unit::BOMB::AVAILABLE;
  if (const StageAIHandler* owner = StageAIHandler::of(unit.aihandler->summonOwner); owner && !isBomb)
    owner->buffHandler->removeBuffInSummonDie(unit.object());
  unit.status->SetHP(0);
  showWhereItIs(unit.object(), isBomb ? "oakbomb_bomb" : "pet_recall_exit_00");
  unit.resourcemanager->buffmanager->removeAllBuff(unit.object());
  playDeath(unit);
  co_await seconds(unit.aniDeath ? unit.aniDeath->length() : summonDeathWithoutClip);
  unit.setDeathEffect();
}

void announceRevival(const StageAnimationHandler& unit, const Actor& supporter) {
  if (const StageAIHandler* ai = StageAIHandler::of(supporter)) ai->buffHandler->playOurTeamRevivalBuffText();
  unit.buffHandler->playRevivalBuffText();
}

// Lets the unit appear elsewhere on the field, with its entrance if it has one.
Sequence reappear(StageAnimationHandler& unit) {
  const Ref<StagePlayController> battle = battle::play();
  if (battle && unit.script->kind != Unit::KIND::SUPERMONSTER_PARTS)
    Command::send(unit.object(), commands::Placement{battle->GetRandomPosition(unit.object(), true, false)});
  unit.revivalGameObject();
  if (unit.anim) unit.anim->stop();  // the clip still holds the last frame of the death
  if (!unit.aniCome) co_return;

  unit.SetAnimationCullingType(ClipPlayer::Culling::always);
  unit.aniCome->speed = 1;
  unit.PlayAnimation(unit.aniCome, PlayMode::All);
  unit.soundHandler->Come(*unit.herodata);
  co_await seconds(unit.aniCome->length());
  unit.SetDefaultAnimationCullingType();
}

// Gives a revived unit its buffs, then `percent` of its maximum hit points, which the buffs can raise. The unit must
// still be in the state REVIVAL, because in all others a unit without hit points receives no buffs.
void rejoin(StageAnimationHandler& unit, float percent) {
  const Actor own = unit.object();
  unit.aihandler->isAIStart = false;
  unit.aihandler->reset();
  unit.buffHandler->addUnitBuff(false, true);
  unit.resourcemanager->buffmanager->addPassiveOneTarget(own, false, true);
  unit.SetCollider(true);

  const int hp = truncated(percentOf(unit.status->GetBaseHP(), percent));
  Command::send(own, commands::Stat{.which = StageUnitStatus::HEAL_POINT, .amount = std::max(hp, 1)});
  gauge(unit, &HeroStateManager::TurnOnHP);
  unit.resourcemanager->unitController->removeBlueDie(own);
  unit.aihandler->isAIStart = true;
}

// Ends INIT, in which the unit is no target. Its AI would do so, too, but not while it is stunned, asleep or afraid.
void joinFight(StageAnimationHandler& unit) {
  if (unit.GetNowState() != ActorState::INIT) return;
  unit.playIdleBattle();
  unit.updateDebuffAndFearRun();
}

}  // namespace

Sequence ActorStateDEATH::OnEnter(const CommandParameters& list) {
  StageAnimationHandler& own = unit();
  const Actor killer = list.as<commands::Death>().killer;
  gauge(own, &HeroStateManager::RemoveHP);
  halt(own);
  reportDeath(own);
  startBossDeathStory(own);
  creditKill(killer);
  if (!own.alive()) return {};
  if (isSummon(*own.aihandler)) return dismiss(own);

  applyDeathDamage(own);
  if (own.alive()) applyDeathToOthers(own, killer);
  if (!own.alive()) return {};
  own.playCheckDie(killer);

  switch (own.script->kind) {
    case Unit::KIND::SUPERMONSTER_PARTS: return {};
    case Unit::KIND::OBJECT_DESTROY: own.playObjectDeath(killer); return {};
    case Unit::KIND::INTERACTION:
      playDeath(own);
      if (const auto interaction = own.object().get<InteractionHandler>()) interaction->PlayDeath();
      return {};
    default: return fall(own, killer);
  }
}

Sequence ActorStateDEATH_DELAY::OnEnter(const CommandParameters& list) {
  StageAnimationHandler& own = unit();
  const Actor killer = list.as<commands::Death>().killer;
  gauge(own, &HeroStateManager::TurnOffHP);
  halt(own);
  creditKill(killer);
  applyDeathDamage(own);
  applyDeathToOthers(own, killer);
  return fall(own, killer);
}

Sequence ActorStateREVIVAL::OnEnter(const CommandParameters& list) {
  StageAnimationHandler& own = unit();
  const auto revival = list.as<commands::Revival>();
  const Actor supporter = revival.isSupport ? revival.giver : nullptr;
  const bool hasFallen = own.GetPrevState() == ActorState::DEATH_DEALY;

  own.aihandler->isPause = true;
  halt(own);
  own.resourcemanager->buffmanager->removeAllBuff(own.object(), true);
  if (!hasFallen) announceRevival(own, supporter);
  gauge(own, &HeroStateManager::TurnOffHP);
  if (!hasFallen && own.aniDeath) {
    playDeath(own);
    co_await seconds(own.aniDeath->length());
  }
  co_await reappear(own);
  rejoin(own, revival.percent);
  co_await nextFrame();
  own.SetState(ActorState::INIT);
  // Delayed, so that nothing can hit the unit in this frame: a replay would apply the hit earlier in the frame, when
  // the unit is still in REVIVAL, and so ignore it.
  own.after(0, [&own] { joinFight(own); });
}
