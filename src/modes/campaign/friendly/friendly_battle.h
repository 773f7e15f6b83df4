// A friendly battle is a duel as in the league, against a player of one's choice. It has no rewards, and the client
// computes its points.
#pragma once

#include "modes/campaign/league/league_factory_manager.h"
#include "modes/campaign/league/league_play_controller.h"
#include "modes/campaign/league/league_setting_manager.h"

class FriendlyFactoryManager : public LeagueFactoryManager {
 protected:
  std::unique_ptr<ISettingManager> makeSetUp() const override;
};

class FriendlySettingManager : public LeagueSettingManager {
 public:
  std::string GetMapFileName() const override { return "friendly"; }
  engine::Sequence Loading() override;
  void AddPlayController(const GameObject& parent) override;

 protected:
  float rowSpacing() const override { return 1.5f; }
};

class FriendlyPlayController : public LeaguePlayController {
  COMPONENT(FriendlyPlayController, LeaguePlayController)

  void StartBattleScene() override { open(true); }
  std::string calculationResultPoint() const override;  // a number with at most seven significant digits

 protected:
  void SetResult(bool isWin) override;
};
