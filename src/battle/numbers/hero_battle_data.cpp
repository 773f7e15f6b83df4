#include "battle/numbers/hero_battle_data.h"

#include <algorithm>

#include "battle/ai/stage_ai_handler.h"
#include "battle/buffs/condition_buff_manager.h"
#include "battle/buffs/stage_buff_handler.h"
#include "battle/flow/running_battle.h"
#include "battle/loading/battle_mode.h"
#include "battle/numbers/damage.h"
#include "battle/numbers/stage_unit_status.h"
#include "battle/terrain/environment_manager.h"
#include "data/player/hero_data.h"
#include "data/player/lineup_manager.h"
#include "data/tables/item_kind_script.h"
#include "data/tables/skill_damage.h"
#include "engine/scene/scene_object.h"
#include "rules/league.h"
#include "tutorial/tutorial_manager.h"

using namespace engine;
using damage::factorOf;
using enum Unit::BUFF_KIND;

REGISTER(HeroBattleData)

namespace {

constexpr float leastSpeed = 0.1f;  // of walking and of attacks: the lengths of clips are divided by it

}  // namespace

void HeroBattleData::Init() {
  const Ref<StageUnitStatus> status = object().get<StageUnitStatus>();
  ownData = status ? status->herodata : nullptr;
  if (!ownData) return;
  ownScript = ownData->UNIT_SCRIPT;
  ownBuff = object().get<StageBuffHandler>();
  conditionBuff = object().get<ConditionBuffManager>();
  enviromentmanager = running::hub() ? running::hub()->enviromentmanager : nullptr;

  const Ref<StageAIHandler> ai = object().get<StageAIHandler>();
  const bool isSummon = ai && ai->summonOwner && (ai->isBlueSummon || ai->isRedSummon);
  summonOwnerBuff = isSummon ? ai->summonOwner->get<StageBuffHandler>() : nullptr;
  isBlueTeam = !ai || ai->IsBlueTeam();
  isEnviromentTeam = isBlueTeam || battleMode().isDuel;
  isSuperMonsterWeakness = IsSuperMonsterWeakness();
  setModeFactors();
}

void HeroBattleData::setModeFactors() {
  const bool isLeague = battleMode().isLeague;
  const bool comesInHordes = battleMode().isDefenceRun && !ownData->IsOwn && ownScript->kind == Unit::KIND::MOB;
  warislandDefenceMonsterValue = comesInHordes ? 0.4f : 1;

  // The tutorial's opponents last long enough for the lesson, and can't win.
  const bool isSparring = isLeague && !isBlueTeam && TutorialManager::Instance()->isPlayTutorial();
  tutorialLeagueHpValue = isSparring ? 2.5f : 1;
  tutorialLeagueDmgValue = isSparring ? 0.15f : 1;
  tutorialLeagueDefValue = isSparring ? 0.4f : 1;

  using enum Unit::KIND;
  const bool isRaidBoss = ownScript->kind == SUPERMONSTER || ownScript->kind == SUPERMONSTER_PARTS;
  blowsValue = isBlueTeam ? 1 : battleMode().foesBlows * factorOf(isRaidBoss ? float(battleMode().bossFury) : 0);

  leagueRestHeroValue =
      isLeague && LineupManager::Instance()->IsLeagueRest(ownData->ID()) ? league::restingHp / 100.f : 1;
}

// ---- A hit

int HeroBattleData::GetLastDamage(const GameObject& defender, int skillIndex, bool& isCritical) const {
  const StageAIHandler* ai = StageAIHandler::of(defender);
  const HeroBattleData& other = ai && ai->battleData ? *ai->battleData : *defender->get<HeroBattleData>();
  damage::Dice dice;
  const damage::Blow blow =
      damage::strike(striking(other), other.struckBy(*this), damage::strikeOf(*ownScript, skillIndex), dice);
  isCritical = blow.isCritical;
  return blow.damage;
}

int HeroBattleData::GetATKDamage(const HeroBattleData& defender, int skillIndex) const {
  damage::Dice dice;
  return damage::withSkill(striking(defender), defender.struckBy(*this), damage::strikeOf(*ownScript, skillIndex),
                           dice);
}

int HeroBattleData::GetBaseATKDamage(const HeroBattleData& defender, int skillIndex) const {
  damage::Dice dice;
  return damage::ofAttack(striking(defender), defender.struckBy(*this), damage::strikeOf(*ownScript, skillIndex), dice);
}

float HeroBattleData::GetNormalDamageReduce(const HeroBattleData* attacker) const {
  return damage::reduction(GetBaseDEF(attacker));
}

// Each of these fills in its half of the record.
damage::Fighter HeroBattleData::striking(const HeroBattleData& defender) const {
  return {.attack = GetBaseATK(&defender),
          .attackSpeed = ownScript->hero_atk_speed,
          .rank = ownData->Rank,
          .normalRate = buffValue(BUFF_RATE_NORMAL_ATK),
          .skillRate = buffValue(BUFF_RATE_SKILL_ATK),
          .hateManRate = buffValue(BUFF_HATE_MAN),
          .hateWomanRate = buffValue(BUFF_HATE_WOMAN),
          .criticalChance = GetBaseCriticalRate(),
          .criticalRate = GetBaseCriticalValue(),
          .unusualConditionRate = buffValue(BUFF_CONDITION_ADD_DAMAGE),
          .findsWeakness = CheckSuperMonster(defender),
          .mostAdded = mostRandomDamage(),
          .modeFactor = tutorialLeagueDmgValue * blowsValue,
          .focusFactor = ownScript->GetFocusTargetValue(*defender.ownScript)};
}

damage::Fighter HeroBattleData::struckBy(const HeroBattleData& attacker) const {
  return {.defence = GetBaseDEF(&attacker),
          .sex = ownScript->sex,
          .takenRate = GetBuffGetDamage(),
          .isUnusualCondition = attacker.carries(BUFF_CONDITION_ADD_DAMAGE) && IsUnusualCondition()};
}

int HeroBattleData::GetDeathDamage() const {
  return truncated(float(ownData->Rank) * ownScript->hero_atk_value + float(ownScript->death_damage));
}

int HeroBattleData::GET_SKILL_DAMAGE_TEXT(const HeroSkill& skill, int rank) {
  return int(skillDamage(skill.Damage, rank));
}

bool HeroBattleData::CheckSuperMonster(const HeroBattleData& defender) const {
  const Unit::KIND kind = defender.ownScript->kind;
  return isSuperMonsterWeakness && (kind == Unit::KIND::SUPERMONSTER || kind == Unit::KIND::SUPERMONSTER_PARTS);
}

bool HeroBattleData::IsSuperMonsterWeakness() const {
  const TableRow<ItemKindScript> item = ownScript->GetItemKindScript();
  switch (battleMode().raidedBoss) {
    case 9400: return ownScript->race == Unit::RACE::HISTORY;
    case 9410: return ownScript->race == Unit::RACE::MYTHOLOGY;
    case 9420: return ownScript->race == Unit::RACE::LITERATURE;
    case 9430: return item && item->ID > ItemKindScript::PUBLIC_ITEM_KIND_ID_MAX;
    case 9440: return item && item->ID <= ItemKindScript::PUBLIC_ITEM_KIND_ID_MAX;
    default: return false;
  }
}

// ---- The unit's numbers

int HeroBattleData::GetBaseMaxHP() {
  if (!ownData) Init();
  if (!ownData) return 1;
  const float hp = ownData->Hp * commonFactor(BUFF_RATE_MAX_HP, HP) * factorOf(GetRaceHpValue()) * leagueRestHeroValue *
                   tutorialLeagueHpValue * GetEnviromentValue(StageDataScript::HOT) * summonFactor(BUFF_SUMMON_HP);
  return std::max(1, truncated(hp));
}

float HeroBattleData::GetBaseMaxHPNonBuff() const { return ownData->Hp; }

int HeroBattleData::GetBaseATK(const HeroBattleData* other) const {
  return carries(BUFF_STAT_CHANGE) ? GetBaseDEFValue(other) : GetBaseATKValue(other);
}

int HeroBattleData::GetBaseDEF(const HeroBattleData* other) const {
  return carries(BUFF_STAT_CHANGE) ? GetBaseATKValue(other) : GetBaseDEFValue(other);
}

int HeroBattleData::GetBaseATKValue(const HeroBattleData* defender) const {
  return truncated(ownData->Atk * commonFactor(BUFF_RATE_ATK, ATK) * factorOf(GetRaceAtkValueToTarget(defender)) *
                   factorOf(GetRaceAtkValue()) * factorOf(GetHideBuffValue(defender)) * warislandDefenceMonsterValue *
                   GetEnviromentValue(StageDataScript::RAIN) * summonFactor(BUFF_SUMMON_ATK));
}

int HeroBattleData::GetBaseDEFValue(const HeroBattleData* attacker) const {
  return truncated(ownData->Def * commonFactor(BUFF_RATE_DEF, DEF) * factorOf(GetRaceDefValueToTarget(attacker)) *
                   factorOf(GetRaceDefValue()) * warislandDefenceMonsterValue * tutorialLeagueDefValue *
                   GetEnviromentValue(StageDataScript::SNOW) * summonFactor(BUFF_SUMMON_DEF));
}

float HeroBattleData::GetBaseATKSpeed() const {
  return std::max(leastSpeed, factorOf(ownData->AtkSpeed) * attackSpeedFactor());
}

float HeroBattleData::GetBaseATKSpeedText() const {
  return (ownScript->hero_atk_speed + ownData->AtkSpeed) * attackSpeedFactor();
}

float HeroBattleData::attackSpeedFactor() const {
  return commonFactor(BUFF_RATE_ATK_SPEED, ATK_SPEED) * factorOf(GetRaceAtkSpeedValue()) *
         GetEnviromentValue(StageDataScript::FOG) * summonFactor(BUFF_SUMMON_ATK_SPEED);
}

float HeroBattleData::GetMovingSpeed() const {
  const float pace = ownData->MoveSpeed * 0.05f * 0.167f + 0.833f;  // 1 at a speed of 20
  return std::max(leastSpeed, pace * movingSpeedFactor() * factorOf(GetRaceMoveSpeedValue()));
}

float HeroBattleData::GetMovingSpeedText() const { return ownData->MoveSpeed * movingSpeedFactor(); }

float HeroBattleData::movingSpeedFactor() const {
  return commonFactor(BUFF_RATE_MOVE_SPEED, MOVE_SPEED) * GetEnviromentValue(StageDataScript::DUST) *
         summonFactor(BUFF_SUMMON_MOVE_SPEED);
}

float HeroBattleData::GetBaseRegenHP() const {
  return ownData->Regen * buffFactor(BUFF_RATE_REGEN_HP) * GetEnviromentValue(StageDataScript::HOT);
}

float HeroBattleData::GetBaseBreakRegenHP() const {
  return ownData->BreakRegen * buffFactor(BUFF_RATE_BREAK_REGEN_HP) * GetEnviromentValue(StageDataScript::HOT);
}

float HeroBattleData::GetBaseCriticalRate() const { return ownData->CriticalRate + buffValue(BUFF_RATE_CRITICAL); }

float HeroBattleData::GetBaseCriticalValue() const {
  return ownData->CriticalDamage * 100 * buffFactor(BUFF_RATE_CRITICAL_DAMAGE);  // the hero's is a fraction
}

float HeroBattleData::GetBaseRandomDamage() const {
  damage::Dice dice;
  return damage::added(mostRandomDamage(), dice);
}

float HeroBattleData::mostRandomDamage() const {
  return ownData->Atk * ownData->RandomDamage * 0.01f * buffFactor(BUFF_RATE_RANDOM_DAMAGE);
}

float HeroBattleData::GetBuffGetDamage() const { return buffValue(BUFF_RATE_GET_DAMAGE); }
bool HeroBattleData::IsUnusualCondition() const { return ownBuff && ownBuff->isUnusualCondition(); }

// ---- What goes into them

bool HeroBattleData::carries(Unit::BUFF_KIND kind) const { return ownBuff && ownBuff->getBuffExist(kind); }
float HeroBattleData::buffValue(Unit::BUFF_KIND kind) const { return ownBuff ? ownBuff->getBuffValue(kind) : 0; }
float HeroBattleData::buffFactor(Unit::BUFF_KIND kind) const { return factorOf(buffValue(kind)); }

float HeroBattleData::commonFactor(Unit::BUFF_KIND rate, ENCHANT_TYPE type) const {
  return buffFactor(rate) * buffFactor(BUFF_RATE_ALL_STAT) * factorOf(GetConditionValue(type));
}

float HeroBattleData::summonFactor(Unit::BUFF_KIND kind) const {
  return summonOwnerBuff ? factorOf(summonOwnerBuff->getBuffValue(kind)) : 1;
}

float HeroBattleData::GetConditionValue(ENCHANT_TYPE type) const {
  return ownBuff && conditionBuff ? conditionBuff->GetConditionValues(type) : 0;
}

float HeroBattleData::GetEnviromentValue(StageDataScript::ENV env) const {
  if (!isEnviromentTeam || !enviromentmanager || (ownBuff && ownBuff->IsEnviromentImmune(env))) return 1;
  return enviromentmanager->GetEnvValue(*ownScript, env);
}

float HeroBattleData::raceValue(Unit::RACE race, Unit::BUFF_KIND history, Unit::BUFF_KIND myth,
                                Unit::BUFF_KIND literature) const {
  switch (race) {
    case Unit::RACE::HISTORY: return buffValue(history);
    case Unit::RACE::MYTHOLOGY: return buffValue(myth);
    case Unit::RACE::LITERATURE: return buffValue(literature);
    default: return 0;
  }
}

float HeroBattleData::ownRaceValue(Unit::BUFF_KIND history, Unit::BUFF_KIND myth, Unit::BUFF_KIND literature) const {
  return Unit::isHeroDirectionKind(ownScript->kind) ? raceValue(ownScript->race, history, myth, literature) : 0;
}

float HeroBattleData::GetRaceAtkValue() const {
  return ownRaceValue(BUFF_HISTORY_ATK, BUFF_MYTH_ATK, BUFF_LITERATURE_ATK);
}

float HeroBattleData::GetRaceDefValue() const {
  return ownRaceValue(BUFF_HISTORY_DEF, BUFF_MYTH_DEF, BUFF_LITERATURE_DEF);
}

float HeroBattleData::GetRaceHpValue() const { return ownRaceValue(BUFF_HISTORY_HP, BUFF_MYTH_HP, BUFF_LITERATURE_HP); }

float HeroBattleData::GetRaceAtkSpeedValue() const {
  return ownRaceValue(BUFF_HISTORY_ATK_SPEED, BUFF_MYTH_ATK_SPEED, BUFF_LITERATURE_ATK_SPEED);
}

float HeroBattleData::GetRaceMoveSpeedValue() const {
  return ownRaceValue(BUFF_HISTORY_MOVE_SPEED, BUFF_MYTH_MOVE_SPEED, BUFF_LITERATURE_MOVE_SPEED);
}

float HeroBattleData::GetRaceAtkValueToTarget(const HeroBattleData* defender) const {
  if (!defender) return 0;
  return raceValue(defender->ownScript->race, BUFF_HISTORY_TARGET_ATK, BUFF_MYTH_TARGET_ATK,
                   BUFF_LITERATURE_TARGET_ATK);
}

float HeroBattleData::GetRaceDefValueToTarget(const HeroBattleData* attacker) const {
  if (!attacker || !Unit::isHeroDirectionKind(attacker->ownScript->kind)) return 0;
  return raceValue(attacker->ownScript->race, BUFF_HISTORY_TARGET_DEF, BUFF_MYTH_TARGET_DEF,
                   BUFF_LITERATURE_TARGET_DEF);
}

float HeroBattleData::GetHideBuffValue(const HeroBattleData* defender) const {
  return defender && defender->carries(BUFF_DONT_TARGET) ? std::max(0.f, buffValue(BUFF_HIDE_DETECT)) : 0;
}
