// The heroes of a race who may go exploring, the strongest first. Those who are away stay in it, with their marks.
#pragma once

#include <vector>

#include "core/base/game_object.h"
#include "data/tables/unit.h"
#include "engine/base/event.h"

class HeroFace;

class HeroListForExploration : public engine::Component {
  COMPONENT(HeroListForExploration, engine::Component)

  static inline engine::Event<engine::Ref<HeroFace>> OnChangeSelectedHeroEvent;
  static inline engine::Event<> OnDoubleClickHeroEvent;  // at every press, after that

  void SetRaceHeroes(Unit::RACE race);
  int GetHeroesCount() const { return heroesCount; }
  void UpdateHeroFace() const;

  engine::Ref<HeroFace> SelectedHeroFace;
  GameObject heroFaceContent;
  FIELDS((heroFaceContent, "Content"))

  void onEnabled() override { select(nullptr); }

 private:
  engine::Ref<HeroFace> makeFace();
  void select(const engine::Ref<HeroFace>& face);

  std::vector<engine::Ref<HeroFace>> heroFaceList;  // as many as were ever needed
  int heroesCount = 0;
};
