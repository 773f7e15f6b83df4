// The window that sends heroes of a race exploring: a panel for each selected hero and each one that is away or back,
// and below them all heroes that can go.
#pragma once

#include <map>
#include <vector>

#include "data/records/record_types.h"
#include "data/tables/unit.h"
#include "modes/campaign/world/map_panel.h"
#include "rules/exploration.h"

class AddResourceData;
class HeroExplorationPanel;
class HeroListForExploration;

class WorldExplorationInfo : public MapPanel {
  COMPONENT(WorldExplorationInfo, MapPanel)

  static constexpr int EXPLORATION_RANK_TECH = exploration::leastLevel;
  static inline engine::Event<> OnClose;

  // Opens the window. `onChange` runs when a hero has left, was called back, or its reward was collected.
  void SetData(Unit::RACE race, std::function<void()> onChange);

  engine::Ref<engine::Text> title;
  GameObject activeParent, deactiveParent;  // parents of the shown and of the spare panels
  std::vector<GameObject> emptyImgs;        // shown in place of missing panels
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
  std::map<int, engine::Ref<HeroExplorationPanel>> panelLists;  // key: id of the hero
  std::map<int, engine::SequenceHandle> onRemoveHeroIDs;        // panels that fade out; key: id of the hero
  std::function<void()> UpdateWorldViewEffect;
};
