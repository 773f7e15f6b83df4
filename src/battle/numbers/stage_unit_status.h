// How a unit of a battle is doing: its hit points, which grow back by the second, and its statistics. Heals and
// statistics come as commands, so that a replay sees the same.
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

// In this order: 30 * 0.01f * 1000 is less than 300.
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
    float healPoint = 0;  // all that was offered, needed or not
    int dieCount = 0;
    int skillUseCount = 0;
    int commonAttackCount = 0;
    int commonDamageCount = 0;
    int commonAttackNotAccuracyCount = 0;
    int commonDamageEvadeCount = 0;
    int killCount = 0;
    // The battle log books plain attacks as the damage of skills, and counts none of them. The rates need them all the
    // same.
    int otherHitsGiven = 0, otherHitsTaken = 0;
  };

  engine::SharedRef<HeroData> herodata;
  int curHp = 1;
  std::shared_ptr<DamageStat> dmgStat = std::make_shared<DamageStat>();
  engine::Event<> UpdateCurrentHPEvent;
  engine::Event<int> DamageHPEvent;  // after the other, with the damage

  // Before the unit starts. It gets its HeroBattleData and full hit points.
  void SetHeroData(engine::SharedRef<HeroData> data);
  const engine::SharedRef<HeroData>& GetHeroData() const { return herodata; }
  const StageUnitScript* getUnit() const;  // none before SetHeroData
  // The gauge over its head follows its hit points from now on.
  void SetHeroStateManager(const engine::Ref<HeroStateManager>& gauge);

  int GetCurrentHP() const { return curHp; }
  int GetBaseHP() const;  // the maximum, with all buffs
  bool isDie() const;     // a unit whose row has no hit points never is
  bool isEnd() const;     // dead and not rising again, or no unit that acts at all
  bool IsChainAttackTargetOK() const;

  void SetHP(int hp);
  void setCurHp() { curHp = GetBaseHP(); }  // full, and nobody is told
  void fillIfUnhurt();                      // as it enters: what has hit it on its way in counts
  void UpdateHP() const { UpdateCurrentHPEvent(); }
  void setCurHpUnderMaxHp();
  void updateCurrentHP(int damage);
  void regenHP(int amount);

  void UpdateStat(int stat, int amount);
  void commandUpdateStat(const commands::Stat& stat);
  void UpdateKillCount();
  // From now on it counts in a record that somebody else may hold too.
  StageUnitStatus& SetDmgStat(std::shared_ptr<DamageStat> stat);
  // In percent, cut off behind the first decimal.
  float GetAccuracyRate() const;
  float GetEvadeRate() const;

  // Colours a bar by what is left; an empty one gets the material and shows its first child.
  void UpdateUIHPColor(const engine::Ref<engine::Material>& material, const engine::Ref<engine::Image>& image) const;

  void onStarted() override;

 private:
  void Init();
  void updateHealHP();
  void tellLowBossStory();
  void tintPart();
  void sendStat(STAT stat, int amount);
  float shareLeft() const;
  int hpAtStart() const;
  bool carries(Unit::BUFF_KIND kind) const;

  // Neighbours on the unit, found when they are first needed.
  mutable engine::Ref<HeroBattleData> battleData;
  mutable engine::Ref<StageAnimationHandler> aniHandler;
  mutable engine::Ref<StageBuffHandler> buffhandler;
};
