#include "battle/numbers/hero_battle_data.h"

#include <algorithm>
#include <array>
#include <limits>

#include "battle/ai/stage_ai_handler.h"
#include "battle/buffs/condition_buff_manager.h"
#include "battle/buffs/stage_buff_handler.h"
#include "battle/flow/current_battle.h"
#include "battle/loading/battle_mode.h"
#include "battle/numbers/stage_unit_status.h"
#include "battle/terrain/environment_manager.h"
#include "core/tables/text_numbers.h"
#include "data/player/hero_data.h"
#include "data/player/lineup_manager.h"
#include "data/tables/buff_kind.h"
#include "data/tables/item_kind_script.h"
#include "data/tables/skill_damage.h"
#include "engine/base/random.h"
#include "engine/scene/scene_object.h"
#include "rules/league.h"
#include "rules/raid_bosses.h"
#include "tutorial/tutorial_manager.h"

using namespace engine;
using enum Unit::BUFF_KIND;

REGISTER(HeroBattleData)

namespace {

// Lowest speed of walking and attacks, because the lengths of clips are divided by it.
constexpr float leastSpeed = 0.1f;

// Percent of a hit that each point of defence blocks. The more defence a unit has, the less another point adds.
constexpr struct {
  float start, end, percentAPoint;
} defenceBands[]{{0, 80, 0.25f},
                 {80, 200, 0.0833f},
                 {200, 500, 0.025f},
                 {500, 1000, 0.01f},
                 {1000, std::numeric_limits<float>::infinity(), 0.0067f}};
constexpr float mostReduction = 85;

constexpr std::array spreads{0.94f, 0.97f, 1.f, 1.03f, 1.06f};
constexpr std::array sequenceShares{0.5f, 1.f, 1.5f};  // shares of the row's damage in the three attacks of a sequence
constexpr int smallHit = 50;                           // a smaller hit is replaced by a random one of 1 to 50
constexpr int weaknessFactor = 2;
const TextNumber ofAWeakness("weaknessFactor", weaknessFactor);

constexpr float factorOf(float percent) { return 1 + percent * 0.01f; }

// Active skills add a damage of their own. Passive skills have none.
bool isActiveSkill(int index) { return index >= StageUnitScript::fixedSkill && index != StageUnitScript::passiveSkill; }
bool isFixed(const HeroSkill& skill) { return skill.Sort == HeroSkill::SORT::ACTIVE_FIXED_DAMAGE; }

}  // namespace

void HeroBattleData::Init() {
  const Ref<StageUnitStatus> status = object().get<StageUnitStatus>();
  ownData = status ? status->herodata : nullptr;
  if (!ownData) return;
  ownScript = ownData->UNIT_SCRIPT;
  ownBuff = object().get<StageBuffHandler>();
  conditionBuff = object().get<ConditionBuffManager>();
  enviromentmanager = battle::hub() ? battle::hub()->enviromentmanager : nullptr;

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

  // In the tutorial's league battle, the opponents last long enough for its instructions, but hit too weakly to win.
  const bool isSparring = isLeague && !isBlueTeam && TutorialManager::Instance()->isPlayTutorial();
  tutorialLeagueHpValue = isSparring ? 2.5f : 1;
  tutorialLeagueDmgValue = isSparring ? 0.15f : 1;
  tutorialLeagueDefValue = isSparring ? 0.4f : 1;

  using enum Unit::KIND;
  const bool isRaidBoss = ownScript->kind == SUPERMONSTER || ownScript->kind == SUPERMONSTER_PARTS;
  hitDamageFactor = isBlueTeam ? 1
                               : battleMode().enemyDamageFactor *
                                     factorOf(isRaidBoss ? float(battleMode().bossExtraDamagePercent) : 0);

  leagueRestHeroValue =
      isLeague && LineupManager::Instance()->IsLeagueRest(ownData->ID()) ? league::restingHp / 100.f : 1;
}

// ---- A hit

int HeroBattleData::GetLastDamage(const GameObject& defender, int skillIndex, bool& isCritical) const {
  const HeroBattleData& other = *defender->get<HeroBattleData>();
  float damage = float(GetATKDamage(other, skillIndex));
  if (other.ownScript->sex == Unit::SEX::MAN) damage *= buffFactor(BUFF_HATE_MAN);
  if (other.ownScript->sex == Unit::SEX::WOMAN) damage *= buffFactor(BUFF_HATE_WOMAN);
  if (!isFixed(ownScript->GetSkill(skillIndex))) damage *= factorOf(other.GetBuffGetDamage());
  isCritical = float(randomInt(0, 100)) < GetBaseCriticalRate();
  if (isCritical) damage *= factorOf(GetBaseCriticalValue());
  if (other.IsUnusualCondition()) damage *= factorOf(float(truncated(buffValue(BUFF_CONDITION_ADD_DAMAGE))));
  if (CheckSuperMonster(other)) damage *= weaknessFactor;
  damage += GetBaseRandomDamage();
  if (damage < smallHit) damage = float(randomInt(1, smallHit + 1));
  const float focus = ownScript->GetFocusTargetValue(*other.ownScript);
  return std::max(1, truncated(damage * tutorialLeagueDmgValue * hitDamageFactor * focus));
}

int HeroBattleData::GetATKDamage(const HeroBattleData& defender, int skillIndex) const {
  const float base = float(GetBaseATKDamage(defender, skillIndex));
  if (!isActiveSkill(skillIndex)) return truncated(base * buffFactor(BUFF_RATE_NORMAL_ATK));
  const HeroSkill& skill = ownScript->GetSkill(skillIndex);
  const float damage = base + skillDamage(skill.Damage, ownData->Rank);
  return truncated(isFixed(skill) ? damage : damage * buffFactor(BUFF_RATE_SKILL_ATK));
}

int HeroBattleData::GetBaseATKDamage(const HeroBattleData& defender, int skillIndex) const {
  const bool inSequence = ownScript->IsSequenceAttack() && std::size_t(skillIndex) < sequenceShares.size();
  const float share = inSequence ? sequenceShares[std::size_t(skillIndex)] : 1;
  const float weight = (80 - ownScript->hero_atk_speed) * 0.0083f + 1;  // slow units hit harder
  const float own = float(GetBaseATK(&defender)) * weight;
  const float ofRow = share * float(ownScript->GetSkill(0).Damage) * (float(ownData->Rank) * 0.04f + 1);
  const float spread = spreads[std::size_t(randomInt(0, int(spreads.size())))];
  return truncated((own + ofRow) * factorOf(-defender.GetNormalDamageReduce(this)) * spread);
}

float HeroBattleData::GetNormalDamageReduce(const HeroBattleData* attacker) const {
  const float defence = float(GetBaseDEF(attacker));
  float percent = 0;
  for (const auto& [start, end, percentAPoint] : defenceBands)
    percent += (std::clamp(defence, start, end) - start) * percentAPoint;
  return std::min(percent, mostReduction);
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
    case raidBoss::overdue: return ownScript->race == Unit::RACE::HISTORY;
    case raidBoss::rubout: return ownScript->race == Unit::RACE::MYTHOLOGY;
    case raidBoss::mildew: return ownScript->race == Unit::RACE::LITERATURE;
    case raidBoss::dogear: return item && item->ID > ItemKindScript::PUBLIC_ITEM_KIND_ID_MAX;
    case raidBoss::bookworm: return item && item->ID <= ItemKindScript::PUBLIC_ITEM_KIND_ID_MAX;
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
  return ownData->CriticalDamage * 100 * buffFactor(BUFF_RATE_CRITICAL_DAMAGE);  // the hero's value is a fraction
}

float HeroBattleData::GetBaseRandomDamage() const {
  const float most = ownData->Atk * ownData->RandomDamage * 0.01f * buffFactor(BUFF_RATE_RANDOM_DAMAGE);
  return most > 1 ? randomFloat(1, most) : most;
}

float HeroBattleData::GetBuffGetDamage() const { return buffValue(BUFF_RATE_GET_DAMAGE); }
bool HeroBattleData::IsUnusualCondition() const { return ownBuff && ownBuff->isUnusualCondition(); }

// ---- Parts of these numbers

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
