// The four skills of a hero, what the picked one does, and the choice between the two additional ones. A hero that
// isn't the player's own is only shown.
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

  // In the order in which they are shown.
  enum Skill { passive, fixed, additional1, additional2 };
  static const HeroSkill& skillOf(const HeroData& hero, Skill skill);
  // The rank at which a hero learns it.
  static int rankFor(Skill skill);

  void SetData(engine::SharedRef<HeroData> hero);
  void UpdateData();  // picks the same again, if any was picked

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
