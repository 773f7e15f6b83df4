// The numbers of a unit in battle. So far only what its skills do, as descriptions tell it.
#pragma once

#include "data/hero_skill.h"

class HeroBattleData {
 public:
  // Each rank adds an eighth.
  static int GET_SKILL_DAMAGE_TEXT(const HeroSkill& skill, int rank) {
    return int((float(rank) * 0.125f + 1) * float(skill.Damage));
  }
};
