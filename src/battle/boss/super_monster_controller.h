// Connects the core of a raid boss with its parts. This component of the core comes with the boss's template.
#pragma once

#include <optional>
#include <vector>

#include "battle/buffs/buff_manager.h"
#include "battle/units/units.h"
#include "core/base/game_object.h"
#include "data/tables/summon_script.h"

class SuperMonsterController : public engine::Component {
  COMPONENT(SuperMonsterController, engine::Component)

  Units subParts;                         // in the order of the parts in the boss's row
  std::vector<float> subPartsRotationYs;  // degrees from the core's facing in which each part aims
  int specialPartIndex = -1;              // index of the part that can be hit only during the special skill, skill 4
  FIELDS(subParts, subPartsRotationYs, specialPartIndex)

  GameObject corePart;
  Units destructionObjs;  // props in the arena that the boss's skills can destroy

  void Init(int id);
  void StartPartsAI();
  // Sets the hit points that earlier battles have left to the core and the parts.
  void SetHP();
  // Returns the hit points that earlier battles have left to `body`. nullopt if it is neither a core nor a part, or if
  // nothing is stored.
  static std::optional<int> carriedHP(const GameObject& body);
  void SetDeathParts();
  static bool wasPartAlive(int index);  // whether the part had hit points left when this battle began

  SummonScript::PATTERN GetCurrentPattern(int index) const;  // begins again after the last pattern
  SummonScript::BATTLE_TYPE GetBattleType() const;
  bool turnsFreely() const;  // whether the boss may turn at any time, and not only when its pattern says so
  GameObject GetSkillPart(int skillIndex) const;  // returns the core if no part does the skill
  bool IsSKiilPartOK(int skillIndex) const;
  float GetSkillPartRotationY(int skillIndex) const;
  void InitPartsRotationY(std::vector<float> degrees) { subPartsRotationYs = std::move(degrees); }

  void SetSpecialPart(const std::vector<bool>& isSpecial);  // one flag for each part; the last one that is set counts
  GameObject GetSpecialPart() const;                        // nullptr if there is none, or it is destroyed
  bool IsPlaySpecialSkill() const;
  void SetSpecialPartCollider(bool isSkillStart);
  void Retargeting() const;  // makes the boss's enemies choose their targets again

  // `except`, the core or a part, has received a buff: these functions add it to the rest of the boss.
  void AddActiveBuffAtAllParts(const GameObject& except, const GameObject& attacker, int buffId, bool isLoop);
  void AddPassiveBuffAtAllParts(const GameObject& except, const BuffManager::Buff& buff, bool isFirstStart);

 private:
  int partIndexOf(int skillIndex) const;
  template <class Add>
  void forOtherBodies(const GameObject& except, const Add& add);

  TableRow<SummonScript> summonScript;
  bool isPlaySpecialSkill = false;
};
