// Runs a duel: both sides fight by themselves until one is beaten. When the time is up, the player has lost.
#pragma once

#include "battle/flow/arena_play_controller.h"

class LeagueHeroManager;

class LeaguePlayController : public ArenaPlayController {
  COMPONENT(LeaguePlayController, ArenaPlayController)

  void init() override;
  void StartBattleScene() override { open(false); }
  void StartPlay(float delay) override;
  void StartHeroAI() override;
  bool IsInSectionRange(engine::Vec3 pos) const override;
  void CheckGameEnd(bool immediatelyDefeat, bool isBlue) override;

  // Factor for the points of the battle: above 1 against stronger heroes, below 1 against weaker ones.
  float getRankPoint() const override;
  static float getAvgRT(const Units& side);  // mean of rank plus tech; 0 without heroes

 protected:
  void open(bool isBlending);
  engine::Vec2 halfSize() const override;
  void SetResult(bool isWin) override;

  engine::Ref<LeagueHeroManager> heroManager;
  bool isReplay = false;  // stored here, as it is needed after the command bus has closed

 private:
  void startFight();
};
