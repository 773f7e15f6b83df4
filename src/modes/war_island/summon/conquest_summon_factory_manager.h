// The battle for a conquest's NAMED stage: a raid on the stage's boss at the party's grade. Its results are reported
// through ConquestGameManager.
#pragma once

#include "modes/war_island/summon/summon_factory_manager.h"
#include "modes/war_island/summon/war_island_play_controller.h"

class ConquestSummonFactoryManager : public SummonFactoryManager {
 protected:
  std::unique_ptr<ISettingManager> makeSetUp() const override;
};

class ConquestSummonSettingManager : public SummonSettingManager {
 public:
  using SummonSettingManager::SummonSettingManager;
  engine::Sequence Loading() override;
  void AddPlayController(const GameObject& parent) override;
};

class ComquestSummonPlayController : public WarIslandPlayController {
  COMPONENT(ComquestSummonPlayController, WarIslandPlayController)

  float getRankPoint() const override;

 protected:
  void SetResult(bool isWin) override;
};
