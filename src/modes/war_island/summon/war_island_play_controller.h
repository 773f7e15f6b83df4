// Runs a raid: one fight against a boss, which ends when the boss or all heroes have fallen, or when the time is up.
#pragma once

#include "battle/flow/arena_play_controller.h"

class WarIslandPlayController : public ArenaPlayController {
  COMPONENT(WarIslandPlayController, ArenaPlayController)

  static constexpr float arenaRadius = 20;

  void init() override;
  void StartBattleScene() override;
  void StartPlay(float delay) override;
  void startWave() override;
  void CheckGameEnd(bool immediatelyDefeat, bool isBlue) override;
  bool isMobDefeat() const override { return true; }  // only the boss's fall is reported here
  float getRankPoint() const override;

 protected:
  void SetResult(bool isWin) override;
  static float rankPointOf(int grade) { return 1 + 0.1f * float(std::max(grade, 0)); }

 private:
  engine::Sequence PlayStartBattle();
};
