#include "heroes/hero_marks.h"

#include "core/ui/variable_screen.h"
#include "data/tables/pattern_script.h"
#include "data/tables/stage_unit_script.h"
#include "engine/scene/world.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"

using namespace engine;

REGISTER(HeroMarks)

namespace {

void showOnly(const std::vector<GameObject>& marks, int shown) {
  for (int i = 0; const GameObject& mark : marks) mark->setActive(i++ == shown);
}

}  // namespace

void HeroMarks::SetData(const StageUnitScript& unit) {
  const TableRow<PatternScript> pattern = PatternScript::GET(unit.pattern_id);
  PatternImage->object().setActive(pattern != nullptr);
  if (pattern) PatternImage->setSprite(pattern->GetImage());
  PatternName->setText(pattern ? pattern->GetName() : "");
  PatternDesc->setText(pattern ? pattern->GetDesc() : "");
  showOnly(ChainKind, int(unit.chain_kind) - 1);
  showOnly(Feature, int(unit.feature));
  AttackMelee->setActive(unit.IsMelee());
  AttackRange->setActive(!unit.IsMelee());
}

void HeroMarks::OnClickToolTip() { findPath("/UI/PopCanvas/HeroTypeInfoToolTip")->get<VariableScreen>()->Show(); }
