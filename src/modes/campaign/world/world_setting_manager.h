// Sets up a battle in a stage of the world campaign, or in one of its challenges.
#pragma once

#include "battle/loading/i_setting_manager.h"

class WorldSettingManager : public ISettingManager {
 public:
  void Init(const engine::Ref<MapSettingManager>& setUp) override;
  std::string GetMapFileName() const override;
  engine::Sequence Loading() override;
  void AddPlayController(const GameObject& parent) override;
  engine::Vec3 GetHeroPosition(int gridId, bool isBlue, bool isCorrection) const override;
  engine::Quat GetHeroRotation() const override { return engine::fromEuler(0, 90, 0); }

 protected:
  int unitRank(const StageUnitScript& unit, int wave) const override;
  void onPlaced(const StageUnitScript& unit, const GameObject& placed) override;
};
