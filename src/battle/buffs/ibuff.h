// One row of the buff table on one unit: who gave it, how it came, and how long it lasts. Most kinds are no more than
// this, and act through those who ask the unit's buff handler for their sum. ibuff_manager.cpp has the others.
#pragma once

#include <memory>
#include <string>
#include <vector>

#include "core/base/game_object.h"
#include "data/tables/buff_script.h"

class StageAIHandler;
class StageAnimationHandler;
class StageBuffHandler;
class StageUnitStatus;

class IBuff : public std::enable_shared_from_this<IBuff> {
 public:
  // Those of PARTY come from BattleMode::partyBuffs.
  enum class BUFF_ADD_TYPE { PASSIVE = 0, ACTIVE = 1, MOD = 2, PARTY = 3 };
  static constexpr float tick = 0.1f;  // seconds
  static constexpr int noIndex = -1;   // of the passive buffs that the battle itself gives

  GameObject Attacker;  // may be none, or gone
  GameObject Target;    // carries it
  TableRow<BuffScript> Script;
  BUFF_ADD_TYPE AddType = BUFF_ADD_TYPE::ACTIVE;
  int AddIndex = 0;      // the skill or the mod's slot that it comes from
  int AddBuffIndex = 0;  // which of their three buffs
  bool IsLoop = false;   // it ends with the attacker's looping skill
  float removeTime = 0;  // seconds left

  virtual ~IBuff() = default;

  void InitBuff(const GameObject& attacker, const GameObject& target, TableRow<BuffScript> script,
                BUFF_ADD_TYPE addType, int addIndex, int addBuffIndex, bool isLoop);
  void InitActiveBuff(const GameObject& attacker, const GameObject& target, TableRow<BuffScript> script, bool isLoop);

  virtual void DoBegin();    // it is in its list already
  virtual void DoProcess();  // one tick; passive buffs get none
  virtual void DoEnd();      // it has left its list
  virtual void Delete() {}   // back to its pool

  float GetRemainTime() const { return removeTime; }
  std::string BuffToString() const;  // with the time that is left
  bool IsPassive() const { return AddType != BUFF_ADD_TYPE::ACTIVE; }
  bool IsAddEffectOK() const;
  bool IsSameBuff(const GameObject& attacker, const TableRow<BuffScript>& script, BUFF_ADD_TYPE addType, int addIndex,
                  int addBuffIndex) const;

  // Of the unit that carries it.
  engine::Ref<StageAIHandler> aihandler;
  engine::Ref<StageAnimationHandler> anihandler;
  engine::Ref<StageBuffHandler> buffhandler;
  engine::Ref<StageUnitStatus> unitstatus;
};

// Whoever keeps one keeps it from being used again for another unit.
using BuffPtr = std::shared_ptr<IBuff>;
using Buffs = std::vector<BuffPtr>;
