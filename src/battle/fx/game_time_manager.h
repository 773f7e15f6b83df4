// The battle's clock and its time limit. During a battle, only this class changes the time scale.
#pragma once

#include <functional>

#include "engine/base/event.h"
#include "engine/scene/component.h"

class GameTimeManager : public engine::Component {
  COMPONENT(GameTimeManager, engine::Component)

  // Reasons for slow motion. Several can be active at once; the slowest applies.
  enum TIME_TYPE { DEFAULT = 0, PAUSE = 1, DEATH = 2, CHAIN_ATTACK = 3, BOSS_TIME = 4, INTERACTION = 5 };
  static constexpr float DEFAULT_VALUE = 1;
  static constexpr float PAUSE_VALUE = 0;
  static constexpr float DEATH_VALUE = 0.05f;
  static constexpr float CHAIN_VALUE = 0.001f;
  static constexpr float BOSS_TIME_VALUE = 0.05f;
  static constexpr float INTERACTION_VALUE = 0.66f;

  void SetTimeType(TIME_TYPE type, bool isOn);
  void SetTimeScale();
  bool IsDefaultTimeScale() const { return requests_ == 0; }
  void SetDefaultTimeScale();           // also drops all requests; for leaving or restarting a battle
  void SetDefaultTimeScaleForBattle();  // for the way to the next section; keeps the player's pause
  float GetTimeScale() const;
  float GetChaindTimeScale() const { return CHAIN_VALUE; }
  bool GetChainTimeScaleOn() const { return isAsked(CHAIN_ATTACK); }
  // Returns false while the battle only stands still until the loading panel has faded.
  bool IsPaused() const { return isAsked(PAUSE); }
  // Starts the slow motion of a death, for this many seconds of game time.
  void playSlowCamera(float seconds);

  void StartBattle();
  bool IsBattleStart() const { return isStart; }
  float GetTime() const { return float(time); }  // seconds of game time since StartBattle

  // Raised in each frame of the running battle. Each mode adds its own steps, such as UpdateTime.
  engine::Event<> UpdateTimeEvent;
  void UpdateTime();
  void UpdateTimeforDefence();
  void UpdateTimeforDefenceRound();
  // Calls callback(true) each time `t` seconds have passed, and callback(false) at every call.
  void CheckTimer(float t, const std::function<void(bool)>& callback);

  void SetTimeLimit(float t);
  int GetRemainTime() const;  // seconds, rounded up
  void SetRoundTimeLimit(float t);
  bool IsRoundTimeOver() const { return defenceRoundTime <= 0; }

  void onEnabled() override { requests_ = 0; }
  void onFrame() override;

 private:
  bool isAsked(TIME_TYPE type) const { return (requests_ >> type & 1) != 0; }
  bool isRunning() const;
  void showTime();
  void timeOver();

  unsigned requests_ = 0;  // one bit per TIME_TYPE
  bool isStart = false;
  double time = 0;
  float visibleTime = 0;  // seconds left of the limit; in the defence, seconds passed
  float defenceRoundTime = 0;
  float timerTime = 0;
  bool timeOverTold_ = false;
};
