// The camera of a duel. It keeps its slant, and slides along z with those who still fight.
#pragma once

#include "battle/fx/dynamic_camera_manager.h"

class LeagueCameraManager : public DynamicCameraManager {
  COMPONENT(LeagueCameraManager, DynamicCameraManager)

  void initValue() override;
  void playHeroDieEffect(int race, bool isBlueTeam) override;
  virtual void updateCenterCamera();

  void onFrame() override;

 private:
  Units targets;  // keeps its memory from frame to frame
};
