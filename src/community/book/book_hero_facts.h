// A hero's levels, marks, basic numbers and traits, as both tabs of its page begin.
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
