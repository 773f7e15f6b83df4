// Descriptions of skills: a sentence for each pair of target and shape, with placeholders for the skill's range.
#pragma once

#include <string>

#include "core/tables/table.h"
#include "data/tables/hero_skill.h"

class SkillTipScript : public Table<SkillTipScript> {
 public:
  int ID = 0;
  HeroSkill::TARGET target = HeroSkill::TARGET::NONE;
  HeroSkill::TYPE type = HeroSkill::TYPE::NONE;
  std::string desc;  // placeholders: {0} for the range; for a FAN, {0} for its angle in degrees and {1} for the range

  using Table::GET;
  static TableRow<SkillTipScript> GET(HeroSkill::TARGET target, HeroSkill::TYPE type);

  void read(Cells& row);
};
