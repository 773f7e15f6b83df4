// A stage on the world map, and the player's progress in it.
#pragma once

#include <string>

#include "core/base/game_object.h"

class StageDataScript;

class WorldStage : public engine::Component {
  COMPONENT(WorldStage, engine::Component)

  static int GetStageProgressInt(const StageDataScript& stage, int stageNow);
  static std::string GetStageProgress(const StageDataScript& stage, int stageNow);  // e.g. "30%"

  // These refer to the player's progress.
  static int GetStageProgressInt(const StageDataScript& stage);
  static int challengeLevel(const StageDataScript& stage);  // 0: the stage itself
  // `isComplete` is false at a level of the challenge that the player hasn't won yet.
  static std::string GetStageProgress(const StageDataScript& stage, bool& isComplete);
  static std::string GetStageProgressHTML(const StageDataScript& stage);
  // Texts for the map. The progress is inserted into `pattern`; empty for a stage that is locked or not begun.
  static std::string progressOnMap(const StageDataScript& stage, const char* pattern);
  static std::string nameOnMap(const StageDataScript& stage);

  void UpdateData(int stage_id, const engine::Ref<engine::Material>& grayscale);
  void showSelected(bool selected);

  engine::Ref<engine::Image> heroImage, Floor;
  engine::Ref<engine::Image> Trail;  // the part of the road that leads to this stage
  engine::Ref<engine::Text> Percent, Name;
  GameObject LockImage, NextMark, WonMark, Border;
  FIELDS((heroImage, "HeroImage"), Floor, Trail, Percent, Name, LockImage, NextMark, WonMark, Border)
};
