// Turns a unit's conditional buffs into percentages on its five main values. Such a buff gives its Value once for each
// time that something has happened; a family of five kinds, one for each value, shares the condition:
//
//   A time   B enemies   C melee team mates   D other team mates   E hit points lost
//   F hits taken, by the attacker's buffs   G deaths seen   H kills   J deaths of team mates
#pragma once

#include <array>
#include <vector>

#include "battle/buffs/ibuff.h"
#include "engine/scene/component.h"

struct ConditionFamily;

class ConditionBuffManager : public engine::Component {
  COMPONENT(ConditionBuffManager, engine::Component)

  // As HeroBattleData::ENCHANT_TYPE counts them.
  enum Slot { HP = 0, ATK = 1, DEF = 2, ATK_SPEED = 3, MOVE_SPEED = 4 };
  static constexpr std::size_t slots = 5;

  float GetConditionValues(int slot) const;  // all families together, in percent

  void StartBuffA();  // from nothing
  // A passive buff has come. If it grows with time or counts team mates it does so from now on, for it may be late:
  // from a team mate who starts after this unit, or out of a battle log.
  void admit(const BuffPtr& buff);
  // This unit came, fell or was reset: its enemies count anew, and so does its team.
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
  void sumUp();
  Values times(float factor, const ConditionFamily& family) const;
  const StageBuffHandler& buffs() const;

  Values sums{};  // asked for many times a frame
  mutable engine::Ref<StageBuffHandler> buffhandler;
  Buffs conditionAlist;  // those that grow or have grown since the last start
  Values conditionAValues{}, conditionBValues{}, conditionCValues{}, conditionDValues{}, conditionEValues{};
  Values conditionFValues{};
  std::vector<Hits> conditionFCounts;
  Tally conditionG, conditionH, conditionJ;
};
