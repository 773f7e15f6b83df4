#include "data/tables/skill_tip_script.h"

#include <algorithm>

namespace {
const TableFile<SkillTipScript> file("skill_tip");
}

void SkillTipScript::read(Cells& row) {
  row.read(ID);
  row.read(target);
  row.read(type);
  row.text(desc, "desc");
}

TableRow<SkillTipScript> SkillTipScript::GET(HeroSkill::TARGET target, HeroSkill::TYPE type) {
  const auto tip = std::ranges::find_if(
      GET_LIST(), [&](const TableRow<SkillTipScript>& row) { return row->target == target && row->type == type; });
  return tip == GET_LIST().end() ? nullptr : *tip;
}
