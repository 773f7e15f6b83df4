// Shows the four skills of a hero and what the selected one does. For the player's own heroes it also lets the player
// choose between the two additional skills.
//   { "name": "Skills", "use": "HeroSkillPanel" }
#pragma once

#include <optional>
#include <vector>

#include "core/base/game_object.h"

class HeroData;
class HeroSkill;
class SkillPanel;

class HeroSkillPanel : public engine::Component {
  COMPONENT(HeroSkillPanel, engine::Component)

  // In the order of display.
  enum Skill { passive, fixed, additional1, additional2 };
  static const HeroSkill& skillOf(const HeroData& hero, Skill skill);
  // Returns the rank at which a hero learns the skill.
  static int rankFor(Skill skill);

  void SetData(engine::SharedRef<HeroData> hero);
  void UpdateData();  // selects the same skill again, if any was selected

  void pick(Skill skill);
  void OnClickPassiveSkillButton() { pick(passive); }
  void OnClickFixedSkillButton() { pick(fixed); }
  void OnClickAdditionalSkillButton1() { pick(additional1); }
  void OnClickAdditionalSkillButton2() { pick(additional2); }
  void OnClickChangeSkill();
  OPERATIONS(OnClickPassiveSkillButton, OnClickFixedSkillButton, OnClickAdditionalSkillButton1,
             OnClickAdditionalSkillButton2, OnClickChangeSkill)

  engine::Ref<SkillPanel> PassiveSkillPanel, FixedSkillPanel, AdditionalSkillPanel1, AdditionalSkillPanel2;
  std::vector<GameObject> buttons;  // by Skill; each has a "Highlight"
  engine::Ref<engine::Text> SkillName, SkillDesc, Points, SkillCondition;
  GameObject ChangeSkillButton;
  FIELDS(PassiveSkillPanel, FixedSkillPanel, AdditionalSkillPanel1, AdditionalSkillPanel2, buttons, SkillName,
         SkillDesc, Points, SkillCondition, ChangeSkillButton)

 private:
  bool mayChoose() const;
  void showLock(SkillPanel& cell, Skill skill) const;

  engine::SharedRef<HeroData> heroData;
  std::optional<Skill> lastAction;
};
