// Sets up a battle of the league. Both line-ups and names are written to the battle log, so that a replay needs nothing
// else.
#pragma once

#include "battle/loading/i_setting_manager.h"

class LeagueSettingManager : public ISettingManager {
 public:
  void Init(const engine::Ref<MapSettingManager>& setUp) override;
  std::string GetMapFileName() const override { return "league"; }
  engine::Sequence Loading() override;
  void AddPlayController(const GameObject& parent) override;
  engine::Vec3 GetHeroPosition(int gridId, bool isBlue, bool isCorrection) const override;

 protected:
  virtual float rowSpacing() const { return 2; }
  void sendDuel(LineupManager::KIND kind, LineupManager::ENEMY enemy) const;
};
