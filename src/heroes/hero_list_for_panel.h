// The player's heroes as a list of faces: those of a race, those of a role, or those of a line-up. One is selected.
// A list that has the buttons of the races is a strip, any other a grid.
#pragma once

#include <functional>
#include <optional>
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

  // Of all lists.
  static inline engine::Event<const Face&> OnChangeSelectedHeroEvent;
  static inline engine::Event<> OnDoubleClickHeroEvent;  // the selected face is pressed again
  static inline engine::Event<int> OnChangeLineupEvent;  // with its kind; -1: back to the races

  void OnClickDefault(int race);
  void OnClickFeature(int feature);  // without the heroes that are away exploring
  void OnClickLineup(int kind);
  void OnChangeButtons();  // between races and line-ups
  OPERATIONS(OnClickDefault, OnClickFeature, OnClickLineup, OnChangeButtons)
  void UpdateHeroFace();
  LineupManager::KIND GetSortLineup() const { return sortLineupKind; }
  // What a screen shows by itself, a line-up or everybody, lasts until `endVisit`. Then the player's own choice is
  // back, unless he has made another meanwhile.
  void showForVisit(std::optional<LineupManager::KIND> lineup);
  void endVisit();

  // Scrolls there and presses the face; without a hero, the first of the player's.
  void SelectHeroFromData(const engine::SharedRef<HeroData>& hero);
  Face SelectedHeroFace;  // none at first

  GameObject heroFaceContent;
  GameObject ButtonsForDefault, ButtonsForLineup;  // may be none
  GameObject NoHero;                               // shows while the list is empty
  FIELDS((heroFaceContent, "Content"), ButtonsForDefault, ButtonsForLineup, NoHero)

  void onCreated() override;
  void onEnabled() override { UpdateHeroFace(); }

 private:
  void received(RecordTypes::Place, const AddResourceData& goods, const std::string&);
  void heroChanged(const HeroData& hero);
  void pressed(const Face& face);
  void changeText(const char* buttons, int value);
  void showButtons(bool ofLineups);
  void showRace();
  void showByRank(const std::function<bool(const HeroData&)>& passes);
  void showLineup();
  void show(const std::vector<Face>& faces);
  void scrollTo(int position);

  std::vector<Face> heroFaceList;  // one for every hero of the game
  Unit::RACE sortRace = Unit::RACE::ALL;
  Unit::FEATURE sortFeature = Unit::FEATURE::ALL;
  LineupManager::KIND sortLineupKind = LineupManager::WORLD;
  GameObject selectedButton;
  std::function<void()> chooseAgain;  // what the player had chosen; none unless a screen shows something else
};
