// The heroes of a race that can go exploring, by rank. Those that are away are marked.
#pragma once

#include <vector>

#include "core/base/game_object.h"
#include "data/tables/unit.h"
#include "engine/base/event.h"

class HeroFace;

class HeroListForExploration : public engine::Component {
  COMPONENT(HeroListForExploration, engine::Component)

  static inline engine::Event<engine::Ref<HeroFace>> OnChangeSelectedHeroEvent;
  static inline engine::Event<> OnDoubleClickHeroEvent;  // sent on every press, after OnChangeSelectedHeroEvent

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

  std::vector<engine::Ref<HeroFace>> heroFaceList;  // faces are reused; it only grows
  int heroesCount = 0;
};
