// The record of a hero: its basic values, its skills, and its results in the battles of all players.
#pragma once

#include "core/base/game_object.h"

class BookHeroFacts;
class HeroData;
class HeroSkillPanel;

class BookHeroRecordPanel : public engine::Component {
  COMPONENT(BookHeroRecordPanel, engine::Component)

  void SetData(const engine::SharedRef<HeroData>& hero);

  engine::Ref<BookHeroFacts> Facts;
  engine::Ref<HeroSkillPanel> Skills;
  engine::Ref<engine::Text> JoinRecordText;
  FIELDS(Facts, (Skills, "HeroSkill"), JoinRecordText)
};
