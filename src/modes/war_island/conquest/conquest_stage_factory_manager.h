// The battles for a conquest's stages that are neither CONTROL nor NAMED: the first challenge of a world stage, at the
// party's grade. Results are reported through ConquestGameManager.
#pragma once

#include "battle/flow/stage_play_controller.h"
#include "modes/campaign/world/world_factory_manager.h"
#include "modes/campaign/world/world_setting_manager.h"

class ConquestStageFactoryManager : public WorldFactoryManager {
 protected:
  std::unique_ptr<ISettingManager> makeSetUp() const override;
};

class ConquestStageSettingManager : public WorldSettingManager {
 public:
  void Init(const engine::Ref<MapSettingManager>& setUp) override;
  std::string GetMapFileName() const override;
  engine::Sequence Loading() override;
  void AddPlayController(const GameObject& parent) override;

 protected:
  int unitRank(const StageUnitScript&, int) const override;
};

class ConquestStagePlayController : public StagePlayController {
  COMPONENT(ConquestStagePlayController, StagePlayController)

  void StartPlay(float delay) override;

 protected:
  void SetResult(bool isWin) override;

 private:
  static engine::Sequence introduceBoss();
};
