// Runs a duel: both sides fight by themselves until one is beaten, and the time's end counts against the player.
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

  // Above 1 against stronger heroes.
  float getRankPoint() const override;
  static float getAvgRT(const Units& side);  // rank and tech together; 0 of nobody

 protected:
  void open(bool isBlending);
  engine::Vec2 halfSize() const override;
  void SetResult(bool isWin) override;

  engine::Ref<LeagueHeroManager> heroManager;
  bool isReplay = false;  // still known when the bus has closed

 private:
  void startFight();
};
