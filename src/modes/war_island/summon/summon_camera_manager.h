// The camera of a raid. The boss is large, so its edges are kept in sight and not just the place where it stands.
#pragma once

#include <string>

#include "battle/fx/dynamic_camera_manager.h"

class SummonCameraManager : public DynamicCameraManager {
  COMPONENT(SummonCameraManager, DynamicCameraManager)

  std::string bossModel;  // each has an opening of its own
  engine::Ref<engine::Collider> supermonsterColl;

  void initData(int type) override;
  void initValue() override;
  void playHeroDieEffect(int race, bool isBlueTeam) override;

 protected:
  void updateMainCameraDefault() override { updateLerpMainCamera(defaultCameraPos, minHeroCameraFov); }
  Box GetAllUnitPosition() override;
};
