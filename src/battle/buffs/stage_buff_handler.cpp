// StageBuffHandler: set-up, the tick, queries, and the actions of some kinds of buffs.
#include "battle/buffs/stage_buff_handler.h"

#include <algorithm>

#include "battle/ai/battle_target_manager.h"
#include "battle/ai/stage_ai_handler.h"
#include "battle/boss/super_monster_controller.h"
#include "battle/commands/movement_commands.h"
#include "battle/flow/current_battle.h"
#include "battle/flow/stage_hero_manager.h"
#include "battle/flow/stage_play_controller.h"
#include "battle/hud/battle_manager.h"
#include "battle/numbers/stage_unit_status.h"
#include "battle/units/stage_animation_handler.h"
#include "data/player/hero_data.h"
#include "data/tables/buff_kind.h"
#include "data/tables/defence_buff_script.h"

using namespace engine;
using enum Unit::BUFF_KIND;

REGISTER(StageBuffHandler)

namespace {

constexpr int chanceAtkSpeed = 3;  // factor of the attack speed during the attacks by BUFF_CHANCE_NORMAL_ATK

template <class... Kinds>
bool hasAny(const StageBuffHandler& unit, Kinds... kinds) {
  return (unit.getBuffExist(kinds) || ...);
}

bool gives(const HeroSkill& skill, Unit::BUFF_KIND kind) {
  return StageBuffHandler::CheckBuffKind(skill.Buff1, kind) || StageBuffHandler::CheckBuffKind(skill.Buff2, kind) ||
         StageBuffHandler::CheckBuffKind(skill.MyBuff, kind);
}

}  // namespace

void StageBuffHandler::init() {
  aihandler = object().get<StageAIHandler>();
  anihandler = object().get<StageAnimationHandler>();
  status = object().get<StageUnitStatus>();
  unitScript = status->herodata->UNIT_SCRIPT;
  status->DamageHPEvent.add(this, &StageBuffHandler::CheckUseHPUnderGet);
}

void StageBuffHandler::startRepeat() {
  if (!isPending(&StageBuffHandler::repeat)) every(0, IBuff::tick, &StageBuffHandler::repeat);
}

void StageBuffHandler::stopRepeat() { cancelAll(); }

// A buff that runs out leaves the list during this loop, so the buff that moves into its position waits for the next
// tick.
void StageBuffHandler::repeat() {
  const Ref<StagePlayController> battle = battle::play();
  if (buffList.empty() || isPart() || (battle && battle->isBuffPause)) return;

  for (std::size_t i = 0; i < buffList.size(); ++i) {
    const BuffPtr buff = buffList[i];
    // Below 0 only in a replay, where a recorded command removes the buff.
    if (buff->removeTime >= 0) buff->DoProcess();
  }
  if (const auto hub = battle::hub(); hub && hub->battleManager) hub->battleManager->RefreshBuffInfo();
}

bool StageBuffHandler::isSummonBoss() const {
  return isPart() || (unitScript && unitScript->kind == Unit::KIND::SUPERMONSTER);
}

bool StageBuffHandler::isPart() const { return unitScript && unitScript->kind == Unit::KIND::SUPERMONSTER_PARTS; }

Ref<SuperMonsterController> StageBuffHandler::GetSuperMonsterController() const {
  return isSummonBoss() ? object().getInParents<SuperMonsterController>() : nullptr;
}

float StageBuffHandler::getBuffValue(BUFF_KIND kind) const {
  float sum = 0;
  for (const Buffs* list : {&buffList, &passiveList})
    for (const BuffPtr& buff : *list)
      if (buff->Script->Kind == kind) sum += buff->Script->Value;
  return sum;
}

bool StageBuffHandler::getBuffExist(BUFF_KIND kind) const {
  const auto isOfKind = [kind](const BuffPtr& buff) { return buff->Script->Kind == kind; };
  return std::ranges::any_of(buffList, isOfKind) || std::ranges::any_of(passiveList, isOfKind) ||
         (kind == BUFF_BAD_BUFF_IMMUNE && isSummonBoss());
}

bool StageBuffHandler::getProvokeBuffExist() const {
  if (!anihandler->provokeTarget) return false;
  const auto isHeeded = [this](const BuffPtr& buff) {
    return buff->Script->Kind == BUFF_PROVOKE && buff->Attacker == anihandler->provokeTarget;
  };
  return std::ranges::any_of(buffList, isHeeded) || std::ranges::any_of(passiveList, isHeeded);
}

GameObject StageBuffHandler::lastProvoker() const {
  for (std::size_t i = buffList.size(); i-- > 0;)
    if (buffList[i]->Script->Kind == BUFF_PROVOKE) return buffList[i]->Attacker;
  return {};
}

bool StageBuffHandler::getConditionFBuffExist() const {
  return hasAny(*this, BUFF_HIT_DOWN_ATK, BUFF_HIT_DOWN_DEF, BUFF_HIT_DOWN_HP, BUFF_HIT_DOWN_ATK_SPEED,
                BUFF_HIT_DOWN_MOVE_SPEED);
}

bool StageBuffHandler::isUnusualCondition() const {
  return hasAny(*this, BUFF_SLEEP, BUFF_FEAR, BUFF_STUN, BUFF_DONT_MOVE, BUFF_SILENCE) || getProvokeBuffExist();
}

bool StageBuffHandler::IsChainAttackCondition() const {
  using enum ActorState;
  if (hasAny(*this, BUFF_SLEEP, BUFF_FEAR, BUFF_STUN, BUFF_KNOCK_DOWN, BUFF_DONT_MOVE, BUFF_SILENCE)) return false;
  return !anihandler || !isOneOf(anihandler->GetNowState(), KNOCKDOWN, CHAINKNOCKDOWN, REVIVAL, DEATH, DEATH_DEALY);
}

bool StageBuffHandler::CheckDontTarget(const GameObject& attacker) const {
  if (!getBuffExist(BUFF_DONT_TARGET)) return false;
  const auto eyes = attacker ? attacker->get<StageBuffHandler>() : nullptr;
  return !eyes || !eyes->getBuffExist(BUFF_HIDE_DETECT);
}

bool StageBuffHandler::CheckGetCountFirstEnemy() const {
  const HeroData& hero = *object().get<StageUnitStatus>()->herodata;
  return gives(hero.GetFixedSkill(), BUFF_GET_COUNT_FIRST_ENEMY) ||
         gives(hero.GetSelectedSkill(), BUFF_GET_COUNT_FIRST_ENEMY) ||
         gives(hero.GetPassiveSkill(), BUFF_GET_COUNT_FIRST_ENEMY);
}

std::vector<TableRow<BuffScript>> StageBuffHandler::getActiveBuffScripts() const {
  std::vector<TableRow<BuffScript>> scripts;
  for (const BuffPtr& buff : buffList) scripts.push_back(buff->Script);
  return scripts;
}

Buffs StageBuffHandler::GetBuffConditionA() const {
  Buffs growing;
  std::ranges::copy_if(passiveList, std::back_inserter(growing), [](const BuffPtr& buff) {
    return buff->Script->Kind >= BUFF_INCREASE_ATK && buff->Script->Kind <= BUFF_INCREASE_MOVE_SPEED;
  });
  return growing;
}

int StageBuffHandler::GetChanceAtkSpeed() const {
  return aihandler && aihandler->isChanceNormalAtk ? chanceAtkSpeed : 1;
}

void StageBuffHandler::ChechExistBuffDebuff() const {
  bool hasBuff = false, hasDebuff = false;
  for (const BuffPtr& buff : buffList) (buff->Script->IsDebuff() ? hasDebuff : hasBuff) |= buff->isShown();
  OnChangeBuffDebuffEvent(hasBuff, hasDebuff);
}

void StageBuffHandler::checkExistDefenceBuff() const {
  const auto card = std::ranges::find_if(
      buffList, [](const BuffPtr& buff) { return DefenceBuffScript::IS_DEFENCE_BUFF(buff->Script->ID); });
  OnChangeDefenceBuffEvent(card == buffList.end() ? 0 : (*card)->Script->ID);
}

bool StageBuffHandler::IsEnviromentImmune(StageDataScript::ENV env) const {
  return envImmuneList[StageDataScript::ALL] || (std::size_t(env) < envImmuneList.size() && envImmuneList[env]);
}

void StageBuffHandler::SetEnviromentImmune(StageDataScript::ENV env, bool isImmune) {
  envImmuneList.set(env, isImmune);
}

void StageBuffHandler::commandChangePosition(const commands::PlaceChange& change) {
  const GameObject& other = change.other;
  const auto theirs = other ? other->get<StageBuffHandler>() : nullptr;
  if (!theirs) return;
  if (isPart() || theirs->isPart()) return;

  const Vec3 here = object().position(), there = other->position();
  aihandler->stopMoveToTarget();
  theirs->aihandler->stopMoveToTarget();
  other->setPosition(here);
  object().setPosition(there);
}

void StageBuffHandler::PlayHeroOut(float seconds) {
  if (!battle::heroes()) return;  // outside a battle, as in the show room
  battle::heroes()->ChangeHero(object(), false, false);
  after(seconds, &StageBuffHandler::PlayHeroIn);
}

// Waits while the party walks to the next section: the hero would be placed in the old section, and be left behind.
void StageBuffHandler::PlayHeroIn() {
  const Ref<StagePlayController> battle = battle::play();
  if (battle && battle->isScroll)
    after(IBuff::tick, &StageBuffHandler::PlayHeroIn);
  else
    battle::heroes()->ChangeHero(object(), true, false);
}

void StageBuffHandler::RemoveTarget() {
  for (const GameObject& enemy : enemiesOf(object()))
    if (StageAIHandler* const ai = StageAIHandler::of(enemy)) ai->CheckDontTarget();
}

void StageBuffHandler::DoFearRun() {
  const auto fear = std::ranges::find_if(buffList, [](const BuffPtr& buff) { return buff->Script->Kind == BUFF_FEAR; });
  if (fear != buffList.end()) BuffPtr(*fear)->DoBegin();
}

void StageBuffHandler::CheckGetCountEnemy() {
  if (getBuffExist(BUFF_GET_COUNT_ENEMY)) anihandler->addBattlePoint();
}
