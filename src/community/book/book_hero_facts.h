// Shows a hero's rank, tech, way of fighting (HeroMarks), basic values and traits, at the top of the reviews and of the
// hero's record.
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
