// The camera of a raid. The boss is large, so the camera keeps its edges in view, not just its position.
#pragma once

#include <string>

#include "battle/fx/dynamic_camera_manager.h"

class SummonCameraManager : public DynamicCameraManager {
  COMPONENT(SummonCameraManager, DynamicCameraManager)

  std::string bossModel;  // each model has its own clip for the opening
  engine::Ref<engine::Collider> supermonsterColl;

  void initData(int type) override;
  void initValue() override;

 protected:
  void updateMainCameraDefault() override { updateLerpMainCamera(defaultCameraPos, minHeroCameraFov); }
  Box GetAllUnitPosition() override;
};
