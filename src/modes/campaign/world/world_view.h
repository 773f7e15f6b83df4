// The world map: the player selects a stage, reads about it, and starts its battle from the panel below. GameMaster
// keeps the selection, so that the same stage is open again after the battle.
#pragma once

#include <vector>

#include "core/base/game_object.h"
#include "core/tables/table.h"
#include "engine/base/date.h"

class EventStage;
class HeroLineupController;
class StageDataScript;
class WorldExplorationInfo;
class WorldMissionInfo;
class WorldStage;
class WorldStageInfo;

class WorldView : public engine::Component {
  COMPONENT(WorldView, engine::Component)

  void OnClickStage(int position);  // index in the table of stages
  void OnClickStageId(int stage_id);
  // These also move the map.
  void OnClickPrev() { stepBy(-1); }
  void OnClickNext() { stepBy(1); }
  void InitForTutorial();

  void OnClickEventStage(int index);
  void OnClickExploration(int race);
  void CloseExploration();
  void SetExplorationEffect();

  void OnClickJoeButton();
  void OnClickTombstoneButton();
  void OnClickAprilFoolLulu();
  void OnClickTreasureShip();
  OPERATIONS(OnClickStage, OnClickExploration, OnClickJoeButton, OnClickTombstoneButton, OnClickAprilFoolLulu,
             OnClickTreasureShip)

  // Returns the index of Joe's ship that is visible at that time. It changes at noon and midnight, UTC.
  static int treasureShipAt(engine::Date time);

  engine::Ref<engine::Material> grayscaleMat;
  engine::Ref<WorldStageInfo> worldStageInfo;
  engine::Ref<WorldMissionInfo> worldMissionInfo;
  engine::Ref<WorldExplorationInfo> worldExplorationInfo;
  engine::Ref<HeroLineupController> heroLineupController;
  engine::Ref<engine::ScrollView> MapScroll;
  std::vector<engine::Ref<WorldStage>> WorldStages;  // by index in the table of stages
  std::vector<engine::Ref<EventStage>> EventStages;
  std::vector<GameObject> MapEffect;                                     // hidden while a panel is open
  std::vector<GameObject> ExplorationOnEffect, ExplorationRewardEffect;  // index: Unit::RACE - 1
  GameObject Tombstone, TombstoneButton01, TombstoneButton02;  // the buttons for before and after the last stage is won
  GameObject JoeButton, JoeMark, JoeEffect, AprilFoolLuluImage;
  std::vector<GameObject> JoeTreasureShips;
  FIELDS(grayscaleMat, worldStageInfo, worldMissionInfo, worldExplorationInfo, heroLineupController, MapScroll,
         WorldStages, EventStages, MapEffect, ExplorationOnEffect, ExplorationRewardEffect, Tombstone,
         TombstoneButton01, TombstoneButton02, JoeButton, JoeMark, JoeEffect, AprilFoolLuluImage, JoeTreasureShips)

  void onCreated() override;
  void onEnabled() override;
  void onDisabled() override;

 private:
  int positionOf(int stage_id) const;  // -1: no such stage
  float mapPositionOf(int position) const;
  void showStages();
  void showProgress();
  void updateStage(int stage_id);
  void onChangeInfo(int stage_id);  // the stage or its challenge's level has changed
  void markSelected(int position);  // -1: no stage
  void CloseStageInfo();
  void CloseMissionInfo();
  void updateEvent();
  void showMapEffects();
  void SetEffect(bool on);
  void stepBy(int step);
  engine::Sequence moveMap(float target);

  void showDecorations();
  void SetTombstoneButton(bool joeHasLeft);
  void SetTreasureShip();
  engine::Sequence joeLeaves();
  engine::Sequence checkEventTutorial();

  std::vector<TableRow<StageDataScript>> stageDataScripts;
  int nowIndex = 0;
  engine::SequenceHandle moving;
};
