// A stage as it stands on the world map, and how far the player is in it. A stage's progress counts its parts from 1;
// one beyond the last it is completed, and each further step is a level of its challenge.
#pragma once

#include <string>

#include "core/base/game_object.h"

class StageDataScript;

class WorldStage : public engine::Component {
  COMPONENT(WorldStage, engine::Component)

  static int GetStageProgressInt(const StageDataScript& stage, int stageNow);
  static std::string GetStageProgress(const StageDataScript& stage, int stageNow);  // "30%"

  // The player's.
  static int GetStageProgressInt(const StageDataScript& stage);
  static int challengeLevel(const StageDataScript& stage);  // 0: the stage itself
  // `isComplete` is false at a level of the challenge that is not won yet.
  static std::string GetStageProgress(const StageDataScript& stage, bool& isComplete);
  static std::string GetStageProgressHTML(const StageDataScript& stage);
  // As the map writes them: the progress within `pattern`, and nothing for a stage that is locked or not begun.
  static std::string progressOnMap(const StageDataScript& stage, const char* pattern);
  static std::string nameOnMap(const StageDataScript& stage);

  void UpdateData(int stage_id, const engine::Ref<engine::Material>& grayscale);
  void showSelected(bool selected);

  engine::Ref<engine::Image> heroImage, Floor;
  engine::Ref<engine::Image> Trail;  // the piece of road that leads here
  engine::Ref<engine::Text> Percent, Name;
  GameObject LockImage, NextMark, WonMark, Border;
  FIELDS((heroImage, "HeroImage"), Floor, Trail, Percent, Name, LockImage, NextMark, WonMark, Border)
};
