#include "battle/fx/game_time_manager.h"

#include <cmath>

#include "battle/commands/command_manager.h"
#include "battle/flow/current_battle.h"
#include "battle/flow/stage_play_controller.h"
#include "battle/hud/battle_manager.h"
#include "battle/loading/battle_mode.h"
#include "battle/story/event_scene_handler.h"
#include "battle/units/config.h"
#include "core/base/interruptions.h"
#include "engine/scene/clock.h"

using namespace engine;

REGISTER(GameTimeManager)

namespace {

[[maybe_unused]] const int momentRegistration[] = {
    registerMoment(Moment::Pause, [] { return gameClock().timeScale <= GameTimeManager::PAUSE_VALUE; }),
    registerMoment(Moment::CutScene, [] {
      const float pace = gameClock().timeScale;
      return pace > GameTimeManager::PAUSE_VALUE && pace <= GameTimeManager::CHAIN_VALUE;
    })};

}  // namespace

void GameTimeManager::SetTimeType(TIME_TYPE type, bool isOn) {
  if (type != DEFAULT) requests_ = isOn ? requests_ | 1u << type : requests_ & ~(1u << type);
  SetTimeScale();
}

// Does nothing while the object is inactive: a slow motion may end after the player has left a paused battle.
void GameTimeManager::SetTimeScale() {
  if (!object().activeInTree()) return;
  static constexpr std::pair<TIME_TYPE, float> slowestFirst[] = {{PAUSE, PAUSE_VALUE},
                                                                 {CHAIN_ATTACK, CHAIN_VALUE},
                                                                 {DEATH, DEATH_VALUE},
                                                                 {BOSS_TIME, BOSS_TIME_VALUE},
                                                                 {INTERACTION, INTERACTION_VALUE}};
  for (const auto& [type, scale] : slowestFirst)
    if (isAsked(type)) return setTimeScale(scale);
  SetDefaultTimeScale();
}

// Also clears the requests: a slow motion that ends while the screen still darkens must not restore the player's pause.
void GameTimeManager::SetDefaultTimeScale() {
  requests_ = 0;
  setTimeScale(DEFAULT_VALUE);
}

void GameTimeManager::SetDefaultTimeScaleForBattle() { setTimeScale(isAsked(PAUSE) ? PAUSE_VALUE : DEFAULT_VALUE); }
float GameTimeManager::GetTimeScale() const { return gameClock().timeScale; }

// If two slow motions overlap, the first to end ends both.
void GameTimeManager::playSlowCamera(float seconds) {
  SetTimeType(DEATH, true);
  after(seconds, [this] { SetTimeType(DEATH, false); });
}

void GameTimeManager::StartBattle() {
  if (isStart) return;
  isStart = true;
  UpdateTimeEvent.add(this, &GameTimeManager::showTime);
  CommandManager::Instance()->startBattleLog();
}

bool GameTimeManager::isRunning() const {
  const Ref<StagePlayController> play = isStart ? battle::play() : nullptr;
  return play && !play->isOver;
}

void GameTimeManager::onFrame() {
  if (!isRunning()) return;
  time += double(gameClock().frameTime);
  UpdateTimeEvent();
}

void GameTimeManager::UpdateTime() {
  visibleTime -= gameClock().frameTime;
  if (visibleTime <= 0) timeOver();
}

void GameTimeManager::UpdateTimeforDefence() { visibleTime += gameClock().frameTime; }

void GameTimeManager::UpdateTimeforDefenceRound() {
  defenceRoundTime -= gameClock().frameTime;
  if (IsRoundTimeOver()) timeOver();
}

// Can be called in many frames in a row: while the party walks to the next section, the battle's end isn't decided yet.
void GameTimeManager::timeOver() {
  const Ref<EventSceneHandler> stories = battle::hub()->stageEvent;
  if (stories && !std::exchange(timeOverTold_, true))
    stories->Play(StageEventScript::GET(Config::STAGE_EVENT_TIME_OUT));
  battle::play()->CheckGameEnd(true, true);
}

void GameTimeManager::CheckTimer(float t, const std::function<void(bool)>& callback) {
  timerTime += gameClock().frameTime;
  if (timerTime >= t) {
    timerTime = 0;
    callback(true);
  }
  callback(false);
}

void GameTimeManager::SetTimeLimit(float t) {
  visibleTime = t;
  showTime();
}

void GameTimeManager::SetRoundTimeLimit(float t) {
  defenceRoundTime = t;
  showTime();
}

int GameTimeManager::GetRemainTime() const { return int(std::ceil(visibleTime)); }

void GameTimeManager::showTime() {
  battle::hub()->battleManager->UpdateTimer(battleMode().isDefenceRun ? defenceRoundTime : visibleTime);
}
