// The battle's register of passive buffs: who gives which to whom. It brings them to units that come in, and takes them
// back when their giver falls.
#pragma once

#include <memory>
#include <vector>

#include "battle/buffs/ibuff.h"
#include "battle/units/units.h"
#include "core/base/game_object.h"
#include "data/tables/hero_skill.h"

class BuffManager : public engine::Component {
  COMPONENT(BuffManager, engine::Component)

  struct Buff {
    GameObject attacker;
    TableRow<BuffScript> buffScript;
    IBuff::BUFF_ADD_TYPE addType = IBuff::BUFF_ADD_TYPE::PASSIVE;
    int addIndex = IBuff::noIndex;
    int addBuffIndex = IBuff::noIndex;
    HeroSkill::TARGET targetType = HeroSkill::TARGET::SELF;
    Units targets{};  // as they were when it was last asked: those who came later aren't among them

    void GetTargetList();
    void admitRisen(const GameObject& unit);  // it lay there when the list was made
    bool IsTarget(const GameObject& unit) const;
    void AddBuffToTargets(bool isFirstStart, bool isRevival) const;
    void AddBuffToUnit(const GameObject& unit, bool isFirstStart, bool isRevival) const;
    void RemoveBuffToTargets();
  };

  // One that comes from no skill and no mod.
  void addPassiveBuff(const GameObject& giver, const TableRow<BuffScript>& script, HeroSkill::TARGET targetType,
                      bool isFirstStart, bool isRevival);
  void addPassiveBuff(const GameObject& giver, const TableRow<BuffScript>& script, HeroSkill::TARGET targetType,
                      IBuff::BUFF_ADD_TYPE addType, int addIndex, int addBuffIndex, bool isFirstStart, bool isRevival);
  // A unit starts, is changed in or rises: it gets all that are meant for it, and what grows with time begins anew.
  void addPassiveOneTarget(const GameObject& unit, bool isFirstStart, bool isRevival);
  // Only those that it lacks; what grows goes on.
  void givePassiveBuffs(const GameObject& unit, bool isFirstStart, bool isRevival);

  void removePassiveBuff(const GameObject& giver);
  // For a hero that is changed out: what it gives that follows the course of the battle, and its provocations.
  void removeExceptionPassiveBuff(const GameObject& giver);
  void RemoveExceptionActiveBuff(const GameObject& giver);
  // A unit leaves the fight: all that it gives and all that it carries.
  void removeAllBuff(const GameObject& unit, bool isRevival = false);

 private:
  void takeBack(const GameObject& giver, bool onlyExceptions);

  std::vector<std::shared_ptr<Buff>> passiveList;  // a buff that begins or ends may change it, so a walk holds its own
};
