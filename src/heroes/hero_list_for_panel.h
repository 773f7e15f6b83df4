// The player's heroes as a list of faces: those of a race, of a role, or of a line-up. One is selected. A list that has
// the buttons of the races scrolls sideways, others are grids.
#pragma once

#include <functional>
#include <vector>

#include "core/base/game_object.h"
#include "data/player/lineup_manager.h"
#include "data/records/record_types.h"
#include "data/tables/unit.h"
#include "engine/base/event.h"

class AddResourceData;
class HeroFace;

class HeroListForPanel : public engine::Component {
  COMPONENT(HeroListForPanel, engine::Component)
  using Face = engine::Ref<HeroFace>;

  // These events come from all lists.
  static inline engine::Event<const Face&> OnChangeSelectedHeroEvent;
  static inline engine::Event<> OnDoubleClickHeroEvent;  // the selected face was pressed again
  static inline engine::Event<int> OnChangeLineupEvent;  // with the LineupManager::KIND; -1: the list shows races again

  void OnClickDefault(int race);
  void OnClickFeature(int feature);  // without heroes that are away exploring
  void OnClickLineup(int kind);
  void OnChangeButtons();  // switches between races and line-ups
  OPERATIONS(OnClickDefault, OnClickFeature, OnClickLineup, OnChangeButtons)
  void UpdateHeroFace();
  LineupManager::KIND GetSortLineup() const { return sortLineupKind; }

  // Scrolls to the hero and presses its face; with nullptr, presses the player's first hero.
  void SelectHeroFromData(const engine::SharedRef<HeroData>& hero);
  Face SelectedHeroFace;  // nullptr at first

  GameObject heroFaceContent;
  GameObject ButtonsForDefault, ButtonsForLineup;  // may be nullptr
  GameObject NoHero;                               // shown while the list is empty
  FIELDS((heroFaceContent, "Content"), ButtonsForDefault, ButtonsForLineup, NoHero)

  void onCreated() override;
  void onEnabled() override { UpdateHeroFace(); }

 private:
  void received(RecordTypes::Place, const AddResourceData& goods, const std::string&);
  void heroChanged(const HeroData& hero);
  void pressed(const Face& face);
  void changeText(const char* buttons, int value);
  void showButtons(bool ofLineups);
  void showByRank(const std::function<bool(const HeroData&)>& passes);
  void showLineup();
  void show(const std::vector<Face>& faces);
  void scrollTo(int position);

  std::vector<Face> heroFaceList;  // one for each hero of the game
  Unit::RACE sortRace = Unit::RACE::ALL;
  Unit::FEATURE sortFeature = Unit::FEATURE::ALL;
  LineupManager::KIND sortLineupKind = LineupManager::WORLD;
  GameObject selectedButton;
};
