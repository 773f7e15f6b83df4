// The buffs that a skill puts on its targets. Its projectiles carry them.
#pragma once

struct SkillBuffs {
  int buff1 = 0, buff2 = 0;  // 0: none
  bool isLoopSkill = false;  // the buffs end with the skill's loop
};
