// The window from which the heroes of a race go exploring: a panel for each who is offered, away or back, and below
// them all who may go.
#pragma once

#include <map>
#include <vector>

#include "data/records/record_types.h"
#include "data/tables/unit.h"
#include "modes/campaign/world/map_panel.h"
#include "rules/exploration.h"

class HeroExplorationPanel;
class HeroListForExploration;

class WorldExplorationInfo : public MapPanel {
  COMPONENT(WorldExplorationInfo, MapPanel)

  static constexpr int EXPLORATION_RANK_TECH = exploration::leastLevel;
  static inline engine::Event<> OnClose;

  // Opens it. `onChange` hears of every exploration that begins or ends.
  void SetData(Unit::RACE race, std::function<void()> onChange);

  engine::Ref<engine::Text> title;
  GameObject activeParent, deactiveParent;  // hold the panels that are shown, and the spare ones
  std::vector<GameObject> emptyImgs;        // in place of missing panels
  GameObject ImpossibleHero, MaxHero;
  engine::Ref<HeroListForExploration> herolist;
  FIELDS(title, activeParent, deactiveParent, emptyImgs, ImpossibleHero, MaxHero, herolist)

  void onCreated() override;
  void onEnabled() override { InitUI(); }

 private:
  void onClosing() override { OnClose(); }
  void InitUI();
  void heroesChanged();
  void received(RecordTypes::Place, const AddResourceData& goods, const std::string&);
  void SetEmptyImages() const;
  void SetDesc() const;
  void OnDoubleClickHeroEvent();
  void MakePanel(int heroId);
  void RemovePanel(int heroId);
  engine::Sequence fadeOut(int heroId);
  void UpdatePanel(int heroId);

  Unit::RACE selectedRace = Unit::RACE::HISTORY;
  std::map<int, engine::Ref<HeroExplorationPanel>> panelLists;  // by hero
  std::map<int, engine::SequenceHandle> onRemoveHeroIDs;        // whose panels fade
  std::function<void()> UpdateWorldViewEffect;
};
