// Register of the battle's passive buffs: which unit gives which buff to which units. The targets are chosen when the
// giver registers the buff; those that start to fight later get it then. Units that are created later, such as summons,
// don't get it. The buffs are removed when their giver dies.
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
    Units targets{};  // as of the last GetTargetList, and units that were revived since

    void GetTargetList();
    void addRevived(const GameObject& unit);  // adds a unit that was dead when the list was made
    bool IsTarget(const GameObject& unit) const;
    void AddBuffToTargets(bool isFirstStart, bool isRevival) const;
    void AddBuffToUnit(const GameObject& unit, bool isFirstStart, bool isRevival) const;
    void RemoveBuffToTargets();
  };

  // Adds a buff that comes from neither a skill nor a mod.
  void addPassiveBuff(const GameObject& giver, const TableRow<BuffScript>& script, HeroSkill::TARGET targetType,
                      bool isFirstStart, bool isRevival);
  void addPassiveBuff(const GameObject& giver, const TableRow<BuffScript>& script, HeroSkill::TARGET targetType,
                      IBuff::BUFF_ADD_TYPE addType, int addIndex, int addBuffIndex, bool isFirstStart, bool isRevival);
  // For a unit that starts, comes back to the field or is revived: adds all buffs that are meant for it, and restarts
  // those that grow with time.
  void addPassiveOneTarget(const GameObject& unit, bool isFirstStart, bool isRevival);
  // Adds only the buffs that the unit lacks; those that grow with time go on.
  void givePassiveBuffs(const GameObject& unit, bool isFirstStart, bool isRevival);

  void removePassiveBuff(const GameObject& giver);
  // For a hero that leaves the field for a while. The first function removes those of the passive buffs it gives for
  // which BuffScript::IsExceptionPassiveBuff is true, the second its provocations.
  void removeExceptionPassiveBuff(const GameObject& giver);
  void RemoveExceptionActiveBuff(const GameObject& giver);
  // For a unit that leaves the fight: removes all buffs on it, the passive buffs that it gives, and its provocations.
  void removeAllBuff(const GameObject& unit, bool isRevival = false);

 private:
  void takeBack(const GameObject& giver, bool onlyExceptions);

  std::vector<std::shared_ptr<Buff>> passiveList;  // buffs that begin or end may change it, so loops copy their element
};
