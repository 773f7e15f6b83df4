// Hit points and statistics of a unit in battle. The hit points regenerate every second. Healing and most
// statistics are changed by commands, so that a replay has the same values.
#pragma once

#include <memory>

#include "core/base/game_object.h"
#include "data/tables/unit.h"
#include "engine/base/event.h"

class HeroBattleData;
class HeroData;
class HeroStateManager;
class StageAnimationHandler;
class StageBuffHandler;
class StageUnitScript;
namespace commands {
struct Stat;
}

// The order of the factors matters: 30 * 0.01f * 1000 is less than 300.
inline float percentOf(int amount, float percent) { return float(amount) * percent * 0.01f; }

class StageUnitStatus : public engine::Component {
  COMPONENT(StageUnitStatus, engine::Component)

  enum STAT {
    COMMON_GET_DAMAGE = 0,
    SKILL_GET_DAMAGE = 1,
    COMMON_GIVE_DAMAGE = 2,
    SKILL_GIVE_DAMAGE = 3,
    HEAL_POINT = 4,  // adding to it heals
    DIE_COUNT = 5,
    SKILL_USE_COUNT = 6,
    COMMON_ATTACK_COUNT = 7,
    COMMON_DAMAGE_COUNT = 8,
    COMMON_NOT_ACCURACY_COUNT = 9,
    COMMON_DAMAGE_EVADE_COUNT = 10,
    KILL_COUNT = 11,
  };
  struct DamageStat {
    float commonGetDamage = 0;
    float skillGetDamage = 0;
    float commonGiveDamage = 0;
    float skillGiveDamage = 0;
    float healPoint = 0;  // all healing, even if the unit had full hit points
    int dieCount = 0;
    int skillUseCount = 0;
    int commonAttackCount = 0;
    int commonDamageCount = 0;
    int commonAttackNotAccuracyCount = 0;
    int commonDamageEvadeCount = 0;
    int killCount = 0;
    // Number of hits by normal attacks and explosions. The battle log has only their damage, under SKILL_, but
    // GetAccuracyRate and GetEvadeRate need their number.
    int normalHitsGiven = 0, normalHitsTaken = 0;
  };

  engine::SharedRef<HeroData> herodata;
  int curHp = 1;
  std::shared_ptr<DamageStat> dmgStat = std::make_shared<DamageStat>();
  engine::Event<> UpdateCurrentHPEvent;
  engine::Event<int> DamageHPEvent;  // raised after UpdateCurrentHPEvent, with the damage

  // Call this before the unit starts. Adds its HeroBattleData, and gives it full hit points.
  void SetHeroData(engine::SharedRef<HeroData> data);
  const engine::SharedRef<HeroData>& GetHeroData() const { return herodata; }
  const StageUnitScript* getUnit() const;  // nullptr before SetHeroData
  // Makes the gauge over the unit's head follow its hit points.
  void SetHeroStateManager(const engine::Ref<HeroStateManager>& gauge);

  int GetCurrentHP() const { return curHp; }
  int GetBaseHP() const;  // the maximum, with all buffs
  bool isDie() const;     // never true for a unit whose row has no hit points
  bool isEnd() const;     // dead and not reviving; also true without a StageAnimationHandler
  bool IsChainAttackTargetOK() const;

  void SetHP(int hp);
  void setCurHp() { curHp = GetBaseHP(); }  // fills the hit points without raising an event
  void setInitialHP();                      // sets the unit's initial hit points, unless it has been hit already
  void UpdateHP() const { UpdateCurrentHPEvent(); }
  void setCurHpUnderMaxHp();
  void updateCurrentHP(int damage);
  void regenHP(int amount);

  void UpdateStat(int stat, int amount);
  void commandUpdateStat(const commands::Stat& stat);
  void UpdateKillCount();
  // Makes the unit count in this record, which other units may share.
  StageUnitStatus& SetDmgStat(std::shared_ptr<DamageStat> stat);
  // In percent, cut after the first decimal.
  float GetAccuracyRate() const;
  float GetEvadeRate() const;

  // Colours the picture of a raid boss or of one of its parts by the share of hit points that is left. At 0 the
  // picture gets the material and shows its first child.
  void UpdateUIHPColor(const engine::Ref<engine::Material>& material, const engine::Ref<engine::Image>& image) const;

  void onStarted() override;

 private:
  void Init();
  void updateHealHP();
  void playLowHpBossStory();
  void tintPart();
  void sendStat(STAT stat, int amount);
  float shareLeft() const;
  int hpAtStart() const;
  bool carries(Unit::BUFF_KIND kind) const;

  // Other components of the unit, found when they are first needed.
  mutable engine::Ref<HeroBattleData> battleData;
  mutable engine::Ref<StageAnimationHandler> aniHandler;
  mutable engine::Ref<StageBuffHandler> buffhandler;
};
