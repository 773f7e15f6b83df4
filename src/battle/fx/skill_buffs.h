// What a skill puts on those whom it hits; its projectiles carry it along.
#pragma once

struct SkillBuffs {
  int buff1 = 0, buff2 = 0;  // 0: none
  bool isLoopSkill = false;  // they end with the skill's loop
};
