// The record of a hero: what it is, its skills, and how it did in the hands of all players.
#pragma once

#include <memory>

#include "core/base/game_object.h"
#include "core/ui/filling.h"

class BookHeroFacts;
class HeroData;
class HeroSkillPanel;

class BookHeroRecordPanel : public engine::Component {
  COMPONENT(BookHeroRecordPanel, engine::Component)

  void SetData(const std::shared_ptr<HeroData>& hero);

  engine::Ref<BookHeroFacts> Facts;
  engine::Ref<HeroSkillPanel> Skills;
  engine::Ref<engine::Text> JoinRecordText;
  FIELDS(Facts, (Skills, "HeroSkill"), JoinRecordText)

 private:
  Filling filling{*this};
};
