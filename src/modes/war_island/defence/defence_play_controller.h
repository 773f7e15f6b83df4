// Runs the waves of a defence, round after round, with their stories and reports, until the run is won, lost or given
// up.
#pragma once

#include <vector>

#include "modes/war_island/summon/war_island_play_controller.h"

class DefencePlayController : public WarIslandPlayController {
  COMPONENT(DefencePlayController, WarIslandPlayController)

  static constexpr float arenaRadius = 17.5f;
  static constexpr float roundTime = 300;  // seconds
  static constexpr int Abort = 2;          // an outcome in addition to Defeat and Win

  void init() override;
  void StartBattleScene() override;
  void StartPlay(float delay) override;
  engine::Sequence PlayWave() override;
  void startWave() override;
  engine::Vec3 GetBossZoomInPos() const override { return {-0.5f, 0, -10}; }
  float GetBossZoomInFOV() const override { return 16; }

  void CheckGameEnd(bool immediatelyDefeat, bool isBlue) override;
  bool isMobDefeat() const override { return StagePlayController::isMobDefeat(); }
  bool checkRoundEnd() const { return isMobDefeat(); }
  // Ends the run because the player leaves, and shows what it has earned. Returns false if that is nothing, or if the
  // battle is already over.
  bool giveUp();
  bool delaysLeaving() override;
  void commandPlayHeroScene(const commands::Ending& ending) override;
  std::string calculationResultPoint() const override;
  float getRankPoint() const override { return 1; }

 protected:
  // ---- ConquestDefencePlayController, a shorter run without stories and reports, overrides some of these
  virtual int waveCount() const;
  virtual engine::Sequence playDefenceStartEvent();  // shows the weather, the opening story and the heroes' entrance
  virtual std::vector<int> storiesOf(int waveKind) const;  // ids of the present round's stories, in order
  virtual engine::Sequence reportRound(bool isWin);

  virtual engine::Sequence defenceWin();
  virtual engine::Sequence defenceDefeat();
  void SetResult(bool isWin) override;

 private:
  int presentRound() const;
  engine::Sequence beginRound();
  engine::Sequence waitWaveEnd(float waveTime) const;
  engine::Sequence finishRound();
  void openPotals();
  void deactivePotals();

  engine::Sequence tell(int waveKind) const;
  engine::Sequence playRoundStartEvent() const;
  engine::Sequence waveStartEvent(int waveNo) const;
  engine::Sequence playRoundEndEvent() const;

  void endRun(int outcome);
  void abortDefence();

  bool isFirstStart = false;
  bool hasLastWaveBegun = false;
  bool isRoundHeld = false;  // true from the fall of the round's last enemy until the round is reported
  bool isGivenUp = false;
  std::vector<GameObject> potals;
  engine::SequenceHandle coWaveStartEvent;
};
