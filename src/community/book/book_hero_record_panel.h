// The record of a hero: its basic values, its skills, and its results in the battles of all players.
#pragma once

#include <vector>

#include "core/base/game_object.h"

class BookHeroFacts;
class HeroData;
class HeroSkillPanel;
struct RecordLine;

class BookBattleKind : public engine::Component {
  COMPONENT(BookBattleKind, engine::Component)

  void SetData(const RecordLine& line);

  engine::Ref<engine::Text> JoinRecordText;
  engine::Ref<engine::Gauge> Won;
  FIELDS(JoinRecordText, Won)
};

class BookHeroRecordPanel : public engine::Component {
  COMPONENT(BookHeroRecordPanel, engine::Component)

  void SetData(const engine::SharedRef<HeroData>& hero);

  engine::Ref<BookHeroFacts> Facts;
  engine::Ref<HeroSkillPanel> Skills;
  std::vector<engine::Ref<BookBattleKind>> Battles;  // in the order of recordLines()
  FIELDS(Facts, (Skills, "HeroSkill"), Battles)

 private:
  void showRecord(const HeroData& hero);
};
