// Shows a hero's levels, marks, basic values and traits, at the top of both tabs of the hero's page.
#pragma once

#include "core/base/game_object.h"

class HeroData;
class HeroMarks;

class BookHeroFacts : public engine::Component {
  COMPONENT(BookHeroFacts, engine::Component)

  void SetData(const HeroData& hero);

  engine::Ref<engine::Text> RankText, TechText, AbilityTitles, AbilityValues, Property;
  engine::Ref<HeroMarks> Marks;
  FIELDS(RankText, TechText, AbilityTitles, AbilityValues, Property, Marks)
};
