#include "heroes/combine/combination_result.h"

#include "core/tables/lang.h"
#include "data/player/ability_text.h"
#include "data/tables/stage_unit_script.h"
#include "engine/base/format.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"
#include "heroes/hero_marks.h"
#include "rewards/resource_cell.h"

using namespace engine;

REGISTER(CombinationResult)

void CombinationResult::SetData(const Piece& made) {
  const bool isHero = made.kind == Piece::Kind::Hero;
  ResultHero->setActive(isHero);
  ResultCombinationDesc->setActive(!isHero);
  if (isHero) return showHero(*StageUnitScript::GET(made.id));
  ResultPicture->SetData(made.kind, made.id);
  ResultName->setText(made.nameWithGrade());
  ResultDesc->setText(made.effect());
}

void CombinationResult::showHero(const StageUnitScript& unit) {
  ResultHeroFloor->setSprite(unit.GetFloorImage());
  ResultHeroImage->setSprite(unit.GetHeroImage(0));
  ResultHeroName->setText(unit.name);
  ResultHeroRace->setText(Lang::MSG(nameOf(unit.race)));
  ResultHeroMarks->SetData(unit);
  ResultHeroTitles->setText(StageUnitScript::GET_BASIC_ABILITY_TITLES());
  ResultHeroStatus->setText(format("{0}\n{1}\n{2}\n{3}\n{4}", abilityNumber(unit.hero_hp), abilityNumber(unit.hero_atk),
                                   abilityNumber(unit.hero_def), abilityNumber(unit.hero_atk_speed),
                                   abilityNumber(unit.hero_move_speed)));
}
