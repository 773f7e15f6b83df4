// How far the player is in a stage of the world map, as texts.
#pragma once

#include <string>

class StageDataScript;

class WorldStage {
 public:
  static int GetStageProgressInt(const StageDataScript& stage, int stageNow);
  static int GetStageProgressInt(const StageDataScript& stage);  // the player's
  static std::string GetStageProgress(const StageDataScript& stage, int stageNow);  // "30%"
  static std::string GetStageProgressHTML(const StageDataScript& stage);            // the player's, in its colour
};
