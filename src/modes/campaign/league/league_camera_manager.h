// The camera of a duel. It keeps its angle, and moves along z with the heroes that still fight.
#pragma once

#include "battle/fx/dynamic_camera_manager.h"

class LeagueCameraManager : public DynamicCameraManager {
  COMPONENT(LeagueCameraManager, DynamicCameraManager)

  void initValue() override;
  virtual void updateCenterCamera();

  void onFrame() override;

 private:
  Units targets;  // a member, so that its memory is reused in each frame
};
