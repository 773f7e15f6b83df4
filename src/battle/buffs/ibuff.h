// A buff on a unit: its row of the buff table, the unit that gave it, how it came, and how long it lasts. Most kinds
// need no class of their own: other code reads their sum from the unit's StageBuffHandler. The classes of the others
// are in ibuff_manager.cpp and summon_buff.h.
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
  enum class BUFF_ADD_TYPE { PASSIVE = 0, ACTIVE = 1, MOD = 2 };
  static constexpr float tick = 0.1f;  // seconds
  static constexpr int noIndex = -1;   // index of the passive buffs that the battle itself gives

  GameObject Attacker;  // may be nullptr
  GameObject Target;    // the unit that carries the buff
  TableRow<BuffScript> Script;
  BUFF_ADD_TYPE AddType = BUFF_ADD_TYPE::ACTIVE;
  int AddIndex = 0;      // the skill or the mod's slot that it comes from
  int AddBuffIndex = 0;  // index among the three buffs of that skill or mod
  bool IsLoop = false;   // for active buffs: whether the buff ends with the attacker's looping skill
  float removeTime = 0;  // seconds left

  virtual ~IBuff() = default;

  void InitBuff(const GameObject& attacker, const GameObject& target, TableRow<BuffScript> script,
                BUFF_ADD_TYPE addType, int addIndex, int addBuffIndex, bool isLoop);
  void InitActiveBuff(const GameObject& attacker, const GameObject& target, TableRow<BuffScript> script, bool isLoop);

  virtual void DoBegin();    // called after the buff was added to its list
  virtual void DoProcess();  // one tick; passive buffs get none
  virtual void DoEnd();      // called after the buff was removed from its list
  virtual void Delete() {}   // returns the object to its pool

  float GetRemainTime() const { return removeTime; }
  std::string BuffToString() const;  // with the time that is left
  bool IsPassive() const { return AddType != BUFF_ADD_TYPE::ACTIVE; }
  bool isShown() const { return IsPassive() || removeTime > 0; }  // what acts once is over at the next tick
  bool IsAddEffectOK() const;
  bool IsSameBuff(const GameObject& attacker, const TableRow<BuffScript>& script, BUFF_ADD_TYPE addType, int addIndex,
                  int addBuffIndex) const;

  // Components of `Target`.
  engine::Ref<StageAIHandler> aihandler;
  engine::Ref<StageAnimationHandler> anihandler;
  engine::Ref<StageBuffHandler> buffhandler;
  engine::Ref<StageUnitStatus> unitstatus;
};

// The pool doesn't reuse a buff for another unit while a BuffPtr to it exists.
using BuffPtr = std::shared_ptr<IBuff>;
using Buffs = std::vector<BuffPtr>;
