// Turns a unit's conditional buffs into percentages on its five main values. Such a buff gives its Value times a
// factor, such as the number of enemies. A family of five kinds, one for each main value, shares the factor:
//
//   A time intervals   B enemies   C melee team mates   D other team mates   E lost share of the hit points
//   G deaths on both sides   H kills   J deaths of team mates
//   F hits taken from an attacker with such buffs, which lower the victim's values
#pragma once

#include <array>
#include <vector>

#include "battle/buffs/ibuff.h"
#include "engine/scene/component.h"

struct ConditionFamily;

class ConditionBuffManager : public engine::Component {
  COMPONENT(ConditionBuffManager, engine::Component)

  // The numbers are those of HeroBattleData::ENCHANT_TYPE.
  enum Slot { HP = 0, ATK = 1, DEF = 2, ATK_SPEED = 3, MOVE_SPEED = 4 };
  static constexpr std::size_t slots = 5;

  float GetConditionValues(int slot) const;  // all families together, in percent

  void StartBuffA();  // restarts all growth with time from 0
  // Starts a new passive buff that grows with time or counts team mates. The buff may come late: from a team mate that
  // starts after this unit, or from a battle log.
  void startPassiveBuff(const BuffPtr& buff);
  // Makes this unit's enemies and its team count again, after the unit has joined, died or been reset.
  void RefreshConditionBuff();
  void SetConditionB();
  void SetConditionC();
  void SetConditionD();
  void SetConditionE(int currentHp, int maxHp);
  void SetConditionF(const StageBuffHandler& attacker);
  void IncConditionGCount();
  void IncConditionHCount();
  void IncConditionJCount();
  void DecConditionGCount(Slot slot);
  void DecConditionHCount(Slot slot);
  void DecConditionJCount(Slot slot);

 private:
  using Values = std::array<float, slots>;
  struct Tally {
    std::array<int, slots> counts{};
    Values values{};
  };
  struct Hits {
    engine::Ref<const StageBuffHandler> attacker;
    int count = 0;
  };

  void startGrowing(const BuffPtr& buff);
  engine::Sequence growWithTime(Slot slot, float step, float interval);
  void RefreshConditionB();
  void RefreshConditionCD();
  bool carries(const ConditionFamily& family) const;
  int GetTeamCount(bool isMelee) const;
  void countUp(Tally& tally, const ConditionFamily& family);
  void countDown(Tally& tally, const ConditionFamily& family, Slot slot);
  void evaluate(Tally& tally, const ConditionFamily& family);
  Values times(float factor, const ConditionFamily& family) const;
  const StageBuffHandler& buffs() const;

  mutable engine::Ref<StageBuffHandler> buffhandler;
  Buffs conditionAlist;  // buffs that have begun to grow since the last StartBuffA
  Values conditionAValues{}, conditionBValues{}, conditionCValues{}, conditionDValues{}, conditionEValues{};
  Values conditionFValues{};
  std::vector<Hits> conditionFCounts;
  Tally conditionG, conditionH, conditionJ;
};
