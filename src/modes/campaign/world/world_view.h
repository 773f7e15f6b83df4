// The world map: the player chooses a stage here, reads about it, and starts its battle from the panel below. The
// choice is kept by the scene master, so that the same stage is open again after the battle.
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

  void OnClickStage(int position);  // in the table of stages, from 0
  void OnClickStageId(int stage_id);
  // Only these two move the map.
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

  // Which of Joe's ships is in sight. It changes at noon and at midnight, UTC.
  static int treasureShipAt(engine::Date time);

  engine::Ref<engine::Material> grayscaleMat;
  engine::Ref<WorldStageInfo> worldStageInfo;
  engine::Ref<WorldMissionInfo> worldMissionInfo;
  engine::Ref<WorldExplorationInfo> worldExplorationInfo;
  engine::Ref<HeroLineupController> heroLineupController;
  engine::Ref<engine::ScrollView> MapScroll;
  std::vector<engine::Ref<WorldStage>> WorldStages;  // in the order of the table
  std::vector<engine::Ref<EventStage>> EventStages;
  std::vector<GameObject> MapEffect;                                     // hidden while a panel is open
  std::vector<GameObject> ExplorationOnEffect, ExplorationRewardEffect;  // by race, from history on
  GameObject Tombstone, TombstoneButton01, TombstoneButton02;            // before and after the last stage is won
  GameObject JoeButton, JoeMark, JoeEffect, AprilFoolLuluImage;
  std::vector<GameObject> JoeTreasureShips;
  FIELDS(grayscaleMat, worldStageInfo, worldMissionInfo, worldExplorationInfo, heroLineupController, MapScroll,
         WorldStages, EventStages, MapEffect, ExplorationOnEffect, ExplorationRewardEffect, Tombstone,
         TombstoneButton01, TombstoneButton02, JoeButton, JoeMark, JoeEffect, AprilFoolLuluImage, JoeTreasureShips)

  void onCreated() override;
  void onEnabled() override;
  void onDisabled() override;

 private:
  void InitAction(const std::string& data);  // the giver who sent word, or nothing
  void beginAt(int stage_id);
  int positionOf(int stage_id) const;  // -1: there is no such stage
  float mapPositionOf(int position) const;
  void showStages();
  void showProgress();
  void updateStage(int stage_id);
  void onChangeInfo(int stage_id);  // its level, too
  void markSelected(int position);  // -1: none
  void CloseStageInfo();
  void CloseMissionInfo();
  void updateEvent();
  void showMapEffects() { SetEffect(true); }
  void SetEffect(bool on);
  void stepBy(int step);
  void bringIntoSight(const engine::SceneObject& figure);
  engine::Sequence moveMap(float target);

  void showDecorations();
  void SetTombstoneButton(bool joeHasLeft);
  void SetTreasureShip();
  engine::Sequence joeLeaves();
  engine::Sequence checkEventTutorial();

  std::vector<TableRow<StageDataScript>> stageDataScripts;
  int nowIndex = 0;
  bool isMapPlaced = false;
  engine::SequenceHandle moving;
};
