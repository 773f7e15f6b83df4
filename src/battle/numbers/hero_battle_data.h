// The numbers of a unit in battle, such as attack and speed, and the damage of its hits. They depend on its hero, its
// buffs, the weather and the mode. Each call uses the buffs of that moment.
#pragma once

#include "core/base/game_object.h"
#include "data/tables/stage_data_script.h"
#include "data/tables/unit.h"

class ConditionBuffManager;
class EnvironmentManager;
class HeroData;
class HeroSkill;
class StageBuffHandler;

// Where a function takes a pointer to another unit, nullptr leaves out the bonuses that depend on that unit.
class HeroBattleData : public engine::Component {
  COMPONENT(HeroBattleData, engine::Component)

  enum ENCHANT_TYPE { HP = 0, ATK = 1, DEF = 2, ATK_SPEED = 3, MOVE_SPEED = 4, ITEM = 5 };

  // Call this again whenever the unit's side or summoner has changed.
  void Init();

  // Returns the damage of a hit, at least 1, with all random parts. `skillIndex` is that of the skill in the unit's
  // row.
  int GetLastDamage(const GameObject& defender, int skillIndex, bool& isCritical) const;
  // GetBaseATKDamage, with the skill's own damage and the buffs on the damage of attacks or skills.
  int GetATKDamage(const HeroBattleData& defender, int skillIndex) const;
  int GetBaseATKDamage(const HeroBattleData& defender, int skillIndex) const;  // after the defender's reduction
  float GetNormalDamageReduce(const HeroBattleData* attacker) const;           // percent
  int GetDeathDamage() const;
  static int GET_SKILL_DAMAGE_TEXT(const HeroSkill& skill, int rank);

  int GetBaseMaxHP();
  float GetBaseMaxHPNonBuff() const;
  int GetBaseATK(const HeroBattleData* other) const;  // a buff can swap these two
  int GetBaseDEF(const HeroBattleData* other) const;
  int GetBaseATKValue(const HeroBattleData* defender) const;
  int GetBaseDEFValue(const HeroBattleData* attacker) const;
  float GetBaseATKSpeed() const;  // speed factor for the clips of normal attacks
  float GetMovingSpeed() const;   // factor, about 1
  float GetBaseATKSpeedText() const;
  float GetMovingSpeedText() const;
  float GetBaseRegenHP() const;  // percent a second
  float GetBaseBreakRegenHP() const;
  float GetBaseCriticalRate() const;   // percent
  float GetBaseCriticalValue() const;  // additional percent
  float GetBaseRandomDamage() const;   // random at each call
  float GetBuffGetDamage() const;
  bool IsUnusualCondition() const;
  bool CheckSuperMonster(const HeroBattleData& defender) const;  // whether the unit hits a raid boss at its weakness
  bool IsSuperMonsterWeakness() const;

  // Parts of the numbers above, in percent; only GetEnviromentValue, for the weather, returns a factor.
  float GetConditionValue(ENCHANT_TYPE type) const;
  float GetEnviromentValue(StageDataScript::ENV env) const;
  float GetRaceAtkValue() const;
  float GetRaceDefValue() const;
  float GetRaceHpValue() const;
  float GetRaceAtkSpeedValue() const;
  float GetRaceMoveSpeedValue() const;
  float GetRaceAtkValueToTarget(const HeroBattleData* defender) const;
  float GetRaceDefValueToTarget(const HeroBattleData* attacker) const;
  float GetHideBuffValue(const HeroBattleData* defender) const;

  void onCreated() override { Init(); }

 private:
  bool carries(Unit::BUFF_KIND kind) const;
  float buffValue(Unit::BUFF_KIND kind) const;
  float buffFactor(Unit::BUFF_KIND kind) const;
  float commonFactor(Unit::BUFF_KIND rate, ENCHANT_TYPE type) const;
  float summonFactor(Unit::BUFF_KIND kind) const;
  float ownRaceValue(Unit::BUFF_KIND history, Unit::BUFF_KIND myth, Unit::BUFF_KIND literature) const;
  float raceValue(Unit::RACE race, Unit::BUFF_KIND history, Unit::BUFF_KIND myth, Unit::BUFF_KIND literature) const;
  float attackSpeedFactor() const;
  float movingSpeedFactor() const;
  void setModeFactors();

  engine::SharedRef<HeroData> ownData;
  TableRow<StageUnitScript> ownScript;
  engine::Ref<StageBuffHandler> ownBuff;
  engine::Ref<ConditionBuffManager> conditionBuff;
  engine::Ref<EnvironmentManager> enviromentmanager;
  engine::Ref<StageBuffHandler> summonOwnerBuff;  // nullptr unless the unit was summoned
  bool isBlueTeam = false;
  bool isEnviromentTeam = false;  // whether the weather affects the unit
  bool isSuperMonsterWeakness = false;

  float warislandDefenceMonsterValue = 1;  // factor on attack and defence
  float tutorialLeagueHpValue = 1;
  float tutorialLeagueDmgValue = 1;
  float tutorialLeagueDefValue = 1;
  float leagueRestHeroValue = 1;  // factor on hit points
  float hitDamageFactor = 1;      // factor on the damage of each hit
};
