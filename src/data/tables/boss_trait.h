// What a boss is known for, and who copes with it: players read the name of its passive skill.
#pragma once

#include "data/tables/stage_unit_script.h"

inline std::string traitOf(const StageUnitScript& boss) { return boss.GetSkill(6).SkillName; }
