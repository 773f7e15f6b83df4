// Ties the core of a summon boss and its parts together. It sits on the core, and comes with the boss's template.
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
  int specialPartIndex = -1;              // the part that is open only during the special skill
  FIELDS(subParts, subPartsRotationYs, specialPartIndex)

  GameObject corePart;
  Units destructionObjs;  // what the boss's skills smash in the arena

  void Init(int id);
  void StartPartsAI();
  // Hit points carry over from battle to battle.
  void SetHP();
  static std::optional<int> carriedHP(const GameObject& body);  // none for all but a boss and its parts
  void SetDeathParts();
  static bool wasPartWhole(int index);  // when this battle began

  SummonScript::PATTERN GetCurrentPattern(int index) const;  // round and round
  SummonScript::BATTLE_TYPE GetBattleType() const;
  bool turnsFreely() const;                       // and not just when its pattern says so
  GameObject GetSkillPart(int skillIndex) const;  // the core when no part does that skill
  bool IsSKiilPartOK(int skillIndex) const;
  float GetSkillPartRotationY(int skillIndex) const;
  void InitPartsRotationY(std::vector<float> degrees) { subPartsRotationYs = std::move(degrees); }

  void SetSpecialPart(const std::vector<bool>& isSpecial);  // by part; of several the last
  GameObject GetSpecialPart() const;                        // while it lives
  bool IsPlaySpecialSkill() const;
  void SetSpecialPartCollider(bool isSkillStart);
  void Retargeting() const;  // its enemies choose their targets anew

  // What lands on one of its bodies reaches all others.
  void AddActiveBuffAtAllParts(const GameObject& except, const GameObject& attacker, int buffId, bool isLoop);
  void AddPassiveBuffAtAllParts(const GameObject& except, const BuffManager::Buff& buff, bool isFirstStart);

 private:
  int partIndexOf(int skillIndex) const;
  template <class Add>
  void forOtherBodies(const GameObject& except, const Add& add);

  TableRow<SummonScript> summonScript;
  bool isPlaySpecialSkill = false;
};
