#include "community/book/book_hero_facts.h"

#include "data/player/hero_data.h"
#include "engine/base/format.h"
#include "engine/ui/text.h"
#include "heroes/hero/hero_texts.h"
#include "heroes/hero_marks.h"

using namespace engine;

REGISTER(BookHeroFacts)

void BookHeroFacts::SetData(const HeroData& hero) {
  const StageUnitScript& unit = *hero.UNIT_SCRIPT;
  RankText->setText(toText(hero.Rank));
  TechText->setText(toText(hero.Tech));
  Marks->SetData(unit);
  AbilityTitles->setText(StageUnitScript::GET_BASIC_ABILITY_TITLES());
  AbilityValues->setText(basicValuesText(unit.GetAbilityForUI(hero.Rank), false));
  Property->setText(traitText(unit));
}
