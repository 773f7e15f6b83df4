// The camera of a defence: it stays near the centre of the arena, and rises above it between the rounds.
#pragma once

#include "battle/fx/dynamic_camera_manager.h"

class DefenceCameraManager : public DynamicCameraManager {
  COMPONENT(DefenceCameraManager, DynamicCameraManager)

  void initData(int type) override;
  void initValue() override;

 protected:
  void updateMainCameraDefault() override;
  Vec3 GetMinMaxCameraPosition(Vec3 wanted, float ratio) const override;

 private:
  static constexpr Vec3 defenceDefaultPosition{-0.4f, 15.96f, -15};
};
