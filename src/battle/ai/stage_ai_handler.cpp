// StageAIHandler: set-up, start and end, decisions, and the choice of targets.
#include "battle/ai/stage_ai_handler.h"

#include "battle/ai/battle_target_manager.h"
#include "battle/ai/default_ai.h"
#include "battle/ai/stage_ai_pattern.h"
#include "battle/boss/summon_ai.h"
#include "battle/buffs/condition_buff_manager.h"
#include "battle/buffs/stage_buff_handler.h"
#include "battle/flow/current_battle.h"
#include "battle/flow/stage_play_controller.h"
#include "battle/fx/mob_dialog.h"
#include "battle/hud/battle_manager.h"
#include "battle/hud/hero_state_manager.h"
#include "battle/numbers/hero_battle_data.h"
#include "battle/numbers/stage_unit_status.h"
#include "battle/units/stage_animation_handler.h"
#include "core/base/by_object.h"
#include "data/player/hero_data.h"
#include "data/tables/buff_kind.h"
#include "data/tables/buff_script.h"
#include "data/tables/buff_string.h"

using namespace engine;

REGISTER(StageAIHandler)

namespace {

ByObject<StageAIHandler> handlers;

bool isBoss(Unit::KIND kind) {
  return kind == Unit::KIND::MIDDLEBOSS || kind == Unit::KIND::BOSS || kind == Unit::KIND::SUPERMONSTER;
}

bool isHiddenFrom(const GameObject& other, SceneObject& attacker) {
  const StageAIHandler* ai = StageAIHandler::of(other);
  return ai && ai->buffHandler && ai->buffHandler->CheckDontTarget(attacker);
}

// Adds the unit's AI. That of a raid boss is named by its row in the table of raids; without a row, the boss fights
// like any other monster.
Ref<IExtensionAIHandler> addExtension(SceneObject& go, const StageUnitScript& unit) {
  const TableRow<SummonScript> summon = unit.kind == Unit::KIND::SUPERMONSTER ? SummonScript::GET(unit.id) : nullptr;
  if (summon && summon->kind == SummonScript::MANUAL_TYPE) return go.add<ManualSummonAI>();
  if (summon && summon->kind == SummonScript::COMMON_TYPE) return go.add<CommonSummonAI>();
  if (summon && summon->kind == SummonScript::STATUE_TYPE) return go.add<StatueSummonAI>();
  return go.add<DefaultAI>();
}

}  // namespace

StageAIHandler* StageAIHandler::of(const GameObject& go) { return handlers.of(go); }
void StageAIHandler::onAdded() { handlers.add(*this); }

void StageAIHandler::SetSummon(const GameObject& owner) {
  summonOwner = owner;
  (IsBlueTeam() ? isBlueSummon : isRedSummon) = true;
}

void StageAIHandler::findSiblings() {
  status = object().get<StageUnitStatus>();
  unit = status && status->herodata ? status->herodata->UNIT_SCRIPT : nullptr;
  aniHandler = object().get<StageAnimationHandler>();
  buffHandler = object().get<StageBuffHandler>();
  battleData = object().get<HeroBattleData>();
  collider = object().get<Collider>();
}

// Runs twice if the unit's entrance or its AI begins before its first frame, as for summons.
void StageAIHandler::setUp() {
  findSiblings();
  resourcemanager = battle::hub();
  if (!unit || !aniHandler) return;
  if (!extensionAI) extensionAI = addExtension(object(), *unit);
  extensionAI->Init(this, aniHandler, buffHandler, status);
  CreateNavMesh();
  if (!pattern) pattern = PatternScript::GET(unit->pattern_id);
  if (unit->IsBossTypeHPGauge() && IsRedTeam() && !object().get<HeroStateManager>())
    object().add<HeroStateManager>()->InitHpGauge(HeroStateManager::BOSS);
}

// ---- Start and end

void StageAIHandler::startAI() {
  if (!extensionAI) setUp();
  if (!extensionAI) return;
  aniHandler->conditionBuff->RefreshConditionBuff();
  isPause = false;
  if (!isAIStart) return startFirstTime();
  isChanceNormalAtk = false;
  extensionAI->release();
  aniHandler->SetCollider(true);
}

void StageAIHandler::startFirstTime() {
  isAIStart = true;
  for (const int slot : {StageUnitScript::fixedSkill, StageUnitScript::additionalSkill1})
    if (const HeroSkill& skill = unit->GetSkill(slot); skill.IsAutoSkill())
      start(PlayAutoSkill(float(skill.BattlePoint)));

  startBuffs();
  aniHandler->ChangeMaxBattlePoint();
  status->setInitialHP();
  status->UpdateHP();
  if (isBoss(unit->kind)) aniHandler->playCountMax();
  if (!isBlueSummon && Unit::isObjectDestroyKind(unit->kind)) addMobsList();
  if (buffHandler->CheckGetCountFirstEnemy()) aniHandler->playGetCountFirstEnemy();

  if (const Ref<HeroStateManager> gauge = object().get<HeroStateManager>()) gauge->SetInfo();
  if (const Ref<MobDialog> dialog = object().get<MobDialog>()) dialog->StartMobDialog();
  // A unit that never decides would stay in its entering state, and so never become a target.
  if (!Unit::hasAI(unit->kind) || isSuperMonsterPart) aniHandler->playIdleBattle();
  if (isMobItem) StartMobItem();
  extensionAI->StartAI();
}

void StageAIHandler::startBuffs() {
  buffHandler->addUnitBuff(true, false);
  if (resourcemanager && resourcemanager->buffmanager)
    resourcemanager->buffmanager->addPassiveOneTarget(object(), true, false);
  aniHandler->conditionBuff->RefreshConditionBuff();
}

void StageAIHandler::setHeroEnd() {
  RemoveTarget();
  isEnd_ = true;
  stopMoveToTargetPhycis();
  if (aniHandler) aniHandler->playIdle();
}

void StageAIHandler::initUnitState() {
  isPause = false;
  aniHandler->resetActions();
}

void StageAIHandler::reset() {
  initUnitState();
  if (extensionAI) extensionAI->release();
  startMoveToTarget();
}

void StageAIHandler::resetAI() {
  aniHandler->forgetCharge();
  if (extensionAI) extensionAI->release();
  aniHandler->playIdle();
}

// ---- Deciding

void StageAIHandler::onFrame() {
  if (canUpdateAI() && pattern->condition == PatternScript::CONDITION::ALL) doPattern(*pattern);
}

bool StageAIHandler::canUpdateAI() const {
  if (!isAIStart || isPause || isEnd_ || isSuperMonsterPart || isChainAttackDirection || !pattern) return false;
  const StageAnimationHandler& ani = *aniHandler;
  if (!ani.CanUpateAIInState() || ani.isDebuffAttack() || ani.isCharging || extensionAI->isAIBusy()) return false;
  const Ref<StagePlayController> play = battle::play();
  return Unit::hasAI(unit->kind) && play && !play->isPlayingSection;
}

bool StageAIHandler::IsInitORCome() const {
  return !aniHandler || isOneOf(aniHandler->GetNowState(), ActorState::INIT, ActorState::COME);
}

void StageAIHandler::doPattern(const PatternScript& row) { extensionAI->DoPattern(row); }
float StageAIHandler::commonAttack(int skillIndex) { return extensionAI ? extensionAI->CommonAttack(skillIndex) : 0; }

void StageAIHandler::commandPlayTurn(const commands::Turn& turn) {
  if (extensionAI) extensionAI->PlayTurn(turn);
}

void StageAIHandler::commandManualMove(const commands::ManualMove& move) {
  if (extensionAI) extensionAI->commandManualMove(move);
}

void StageAIHandler::setSkillEnd(bool isFix) {
  aniHandler->removeGetCountFirstEnemy(isFix);
  if (!aniHandler->isJoinSkill) aniHandler->initBattlePoint(isFix);  // joining a team mate's skill costs no points
}

// ---- The target

PatternScript::TARGET StageAIHandler::targetRule() const {
  return isAIStart && pattern ? pattern->target : PatternScript::TARGET::INVALID;
}

bool StageAIHandler::isProvoked() const { return buffHandler && buffHandler->getProvokeBuffExist(); }

// Sets the target that takes precedence over all others, if there is one. Returns whether there is.
bool StageAIHandler::takeForcedTarget() {
  if (!isInteractionMode && !isProvoked()) return false;
  setTarget(isInteractionMode ? interactionTarget : aniHandler->provokeTarget);
  return true;
}

void StageAIHandler::TargetSetting(PatternScript::TARGET rule) {
  if (extensionAI && !takeForcedTarget()) setTarget(extensionAI->CheckTarget(rule));
}

void StageAIHandler::setTargetSkillEnd() {
  const GameObject next = std::exchange(nextTarget, nullptr);
  if (!takeForcedTarget() && next) setTarget(next);
}

void StageAIHandler::setTarget(const GameObject& g) {
  if (g == target) return;
  target = g;
  if (extensionAI) extensionAI->isTargetChange = extensionAI->isFirstAttack = true;
}

void StageAIHandler::findTarget(PatternScript::TARGET rule) {
  if (aniHandler && !aniHandler->CheckPlayingAttackAndSkill()) TargetSetting(rule);
}

void StageAIHandler::retargetInDamage(const GameObject& attacker) {
  if (attacker != target) retargeting();
}

void StageAIHandler::CheckDontTarget() {
  if (unit && !Unit::isObject(unit->kind) && isHiddenFrom(target, object())) {
    if (const TableRow<BuffString> words = BuffString::GET(int(Unit::BUFF_KIND::BUFF_TARGET_RESET)))
      aniHandler->SetBuffText(BuffTextManager::TEXT_TYPE::DEBUFF, words->parameter);
    target = nullptr;
  }
  if (isHiddenFrom(nextTarget, object())) nextTarget = nullptr;
}

void StageAIHandler::SetInteractionMode(const GameObject& interaction, bool isOn) {
  if (isOn && (!interaction || interaction->get<StageUnitStatus>()->isEnd())) return;
  isInteractionMode = isOn;
  interactionTarget = isOn ? interaction : nullptr;
  if (resourcemanager && resourcemanager->battleManager)
    resourcemanager->battleManager->TurnInteractionMode(aniHandler->getHeroNo(), isOn);
  retargeting();
}

Ref<StageAnimationHandler> StageAIHandler::GetTargetAnimationHandler() const {
  const StageAIHandler* ai = of(target);
  return ai ? ai->aniHandler : nullptr;
}

bool StageAIHandler::IsMostFarTargetSkill(const HeroSkill& skill) {
  return skill.MyBuff && skill.MyBuff->Kind == Unit::BUFF_KIND::BUFF_CHARGE3;
}

GameObject StageAIHandler::GetMostFarTarget() const {
  if (!battle::targets()) return {};
  Units enemies;
  battle::targets()->getAllNormalTargets(object(), enemies);
  return StageAIPattern::distanceDescending.first(enemies, object());
}

void StageAIHandler::getDamageTarget(Units& targets) const {
  if (extensionAI) extensionAI->getDamageTarget(targets);
}

void StageAIHandler::getSkillTarget(const HeroSkill& skill, Units& targets, bool isInclueHide) const {
  if (extensionAI) extensionAI->GetSkillTarget(skill, targets, isInclueHide);
}

void StageAIHandler::getExplosionTarget(Units& targets) const {
  if (!battle::targets() || !battle::play() || battle::play()->isPlayingSection) return;
  battle::targets()->getExplosionTarget(object(), unit->death_damage_range, targets);
}
