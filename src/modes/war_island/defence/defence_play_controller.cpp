/*
 * A run is one long sequence, PlayWave, which tells the opening stories, starts wave after wave,
 * and holds each round open until it is reported. Progress such as the wave, the round and a
 * refused report is kept in DefenceManager, reached through run(). CheckGameEnd, called from the
 * loop as well as from outside, decides between win and loss and sets isOver, which the loop tests
 * between its steps so that it stops by itself. Endings go through endRun, and
 * commandPlayHeroScene then shows the result.
 */
#include "modes/war_island/defence/defence_play_controller.h"

#include <algorithm>

#include "battle/ai/stage_ai_handler.h"
#include "battle/commands/battle_commands.h"
#include "battle/commands/command_manager.h"
#include "battle/flow/current_battle.h"
#include "battle/flow/stage_hero_manager.h"
#include "battle/fx/game_time_manager.h"
#include "battle/hud/battery_saving_manager.h"
#include "battle/hud/battle_manager.h"
#include "battle/story/event_scene_handler.h"
#include "battle/terrain/environment_manager.h"
#include "battle/units/stage_animation_handler.h"
#include "battle/units/stage_unit_controller.h"
#include "core/assets/object_pool.h"
#include "core/sound/sound_manager.h"
#include "data/records/record_manager.h"
#include "engine/base/format.h"
#include "engine/scene/clock.h"
#include "engine/scene/world.h"
#include "modes/war_island/defence/defence_buff_card_select.h"
#include "modes/war_island/defence/defence_manager.h"
#include "modes/war_island/defence/defence_wave_script.h"
#include "rewards/result/result_ui_manager.h"

using namespace engine;
using namespace battle;

REGISTER(DefencePlayController)

namespace {

constexpr std::size_t potalCount = 8;
constexpr Vec2 weatherPlace{-17, 8.5f};
// Durations in seconds.
constexpr float potalTime = 4;
constexpr float shortestWave = 1;
constexpr float waveStoryDelay = 0.5f;

DefenceManager& run() { return *DefenceManager::Instance(); }

}  // namespace

void DefencePlayController::init() {
  WarIslandPlayController::init();
  mapRadius = arenaRadius;
  hub()->gameTimeManager->SetRoundTimeLimit(roundTime);  // after the title, which begins with 0
}

void DefencePlayController::StartBattleScene() {
  camera()->playBattleCameraAnimation();
  hmanager->playHeroSceneDelay();
}

void DefencePlayController::StartPlay(float) {
  isStart = isFirstStart = true;
  // The handle is kept so that abortDefence can stop the loop.
  coPlayWave = start(PlayWave());
}

// ---- Waves and rounds

// The map's waves are limited to those in the table, which the server uses, too.
int DefencePlayController::waveCount() const {
  // Asks for the wave of the round after the table's last one and steps back by one, which gives
  // the last wave that the table knows.
  return std::min(mapSetting()->stage.WC, DefenceManager::calculationWave(DefenceWaveScript::GET_LAST_ROUND() + 1) - 1);
}
// wave() counts from 0, while the wave numbers of DefenceManager count from 1, so 1 is added.
int DefencePlayController::presentRound() const { return DefenceManager::calculationRound(wave() + 1); }

Sequence DefencePlayController::PlayWave() {
  run().WAVE_MAX = waveCount();
  run().isRoundTimePause = true;  // the previous run may have ended within a round
  // Must come before the stories, as presentRound finds their round from wave(). A run that begins
  // with wave 31 sets 30 here.
  setWave(run().wave - 1);
  co_await playDefenceStartEvent();
  co_await playRoundStartEvent();

  while (wave() < run().WAVE_MAX && !isOver) {
    if (run().isStop) co_await beginRound();
    if (isOver) co_return;
    run().isRoundTimePause = false;
    startWave();
    camera()->playGameCamera();
    // Comes before the tests for an empty field, so even a wave without enemies lasts a second.
    co_await seconds(shortestWave);

    run().setNextWave(wave() + 1);
    // With isStop the round has to be cleared and reported. Otherwise the next wave comes once the
    // field is clear or WT seconds have passed, so it can meet enemies who are still standing.
    co_await (run().isStop ? finishRound() : waitWaveEnd(float(mapSetting()->stage.WT)));
    if (isOver) co_return;
    setWave(wave() + 1);
    isWaveStart = true;
  }
  CheckGameEnd(false, false);  // needed if the last wave has no enemies, as nobody falls then
}

Sequence DefencePlayController::beginRound() {
  co_await run().roundStart();
  // The run can end during the wait above; then neither story nor time limit may follow.
  if (isOver) co_return;
  co_await playRoundStartEvent();
  hub()->gameTimeManager->SetRoundTimeLimit(roundTime);
}

void DefencePlayController::startWave() {
  // With a WAVE_MAX of 300, this becomes true at wave() 299. It is set before the enemies of this
  // wave can fall, because CheckGameEnd needs it to recognise a win.
  hasLastWaveBegun = wave() + 1 >= run().WAVE_MAX;
  StageAIHandler::startAllAINextEvent();
  if (std::exchange(isFirstStart, false)) hmanager->SetDefaultHP();
  // Stories of the previous wave that are still waiting are dropped, so that two sequences don't
  // tell at once.
  coWaveStartEvent.stop();
  coWaveStartEvent = start(waveStartEvent(DefenceManager::placeInRound(wave() + 1)));
  openPotals();
}

Sequence DefencePlayController::waitWaveEnd(float waveTime) const {
  for (float waited = 0; waited < waveTime; waited += gameClock().frameTime) {
    // The field is tested before the frame passes and the result used after it, so a cleared wave
    // still gets one more frame.
    const bool isClear = hub()->unitController->IsRedTeamAllDeath();
    co_await nextFrame();
    if (isClear) co_return;
  }
}

// If the last enemy and the last hero have fallen together, the round is lost. It is reported when that hero has left
// the field.
Sequence DefencePlayController::finishRound() {
  run().isRedTeamDieWait = true;
  co_await until([] { return hub()->unitController->IsRedTeamAllDeath(); });
  // Stories and the report don't use up the round's time.
  run().isRoundTimePause = true;
  // Goes on when a hero stands, or when CheckGameEnd has ended the run. Only in the first case is
  // the round held, which makes giveUp and delaysLeaving wait for its report.
  co_await until([this] { return isOver || !hmanager->CheckBlueDefeat(); });
  isRoundHeld = !isOver;
  if (!isOver) co_await playRoundEndEvent();
  co_await until([this] { return checkRoundEnd(); });
  run().isRedTeamDieWait = false;

  // After the last wave this starts defenceWin, which sends the report itself. So the round is
  // reported here only if the run goes on.
  CheckGameEnd(false, false);
  if (!isOver) co_await reportRound(true);
  isRoundHeld = false;
  // giveUp leaves the ending to this line while a round is held, so that the report is sent first.
  if (run().isRefused || isGivenUp) CheckGameEnd(true, true);
}

Sequence DefencePlayController::reportRound(bool isWin) { return run().RoundEnd(isWin, calculationResultPoint()); }

std::string DefencePlayController::calculationResultPoint() const {
  // The formula is sent as text, not as its result. With 2 buff points, 30 kills, 4000 damage
  // given, 1000 taken and a rank point of 1, it is worth 3000 + 300 + 500 = 3800.
  return format("({0}*1500+{1}*10+({2}+{3})/10)*{4}", run().buffPoint, getKillCount(), getGiveAllDamage(),
                getGetAllDamage(), getRankPoint());
}

// Shows portals below enemies that have no entrance clip of their own.
void DefencePlayController::openPotals() {
  // Filled at the first wave and reused by the later ones.
  while (potals.size() < potalCount) {
    potals.push_back(copy(ObjectPool::Instance()->loadingprefabs->getPrefab("mob_potal_00"), object()));
    potals.back()->setActive(false);
  }
  Units coming;
  hub()->unitController->GetRedTeamWaveStart(coming);
  // Enemies beyond the eighth come without a portal.
  for (std::size_t i = 0; i < std::min(coming.size(), potalCount); ++i) {
    const SceneObject& unit = *coming[i];
    if (unit.get<StageAnimationHandler>()->CheckAnimationExist("come")) continue;
    SceneObject& potal = *potals[i];
    potal.setActive(false);
    potal.setParent(unit.parent());
    potal.setLocalPosition(unit.localPosition());
    potal.setLocalScale(unit.localScale());
    potal.setActive(true);
  }
  // A wave can follow before the portals of the last one have closed. If it came after 2 seconds,
  // the old call would hide the new portals 2 seconds too early.
  cancel(&DefencePlayController::deactivePotals);
  after(potalTime, &DefencePlayController::deactivePotals);
}

void DefencePlayController::deactivePotals() {
  for (const GameObject& potal : potals) potal->setActive(false);
}

// ---- Stories

std::vector<int> DefencePlayController::storiesOf(int waveKind) const {
  std::vector<int> ids = DefenceWaveScript::GET_STAGE_EVENT_LIST(presentRound(), waveKind);
  // Rows without a story hold 0. The rest are told in the order of their ids, not of the table's
  // rows.
  std::erase(ids, 0);
  std::ranges::sort(ids);
  return ids;
}

Sequence DefencePlayController::tell(int waveKind) const {
  const std::vector<int> ids = storiesOf(waveKind);
  if (ids.empty()) co_return;
  DefenceManager::StageEvent(ids);
  co_await DefenceManager::waitForStory();
}

Sequence DefencePlayController::playDefenceStartEvent() {
  hub()->enviromentmanager->SetEnvValue(run().envKind, run().envValue);
  hub()->enviromentmanager->SetEnvironmentEffectPosition(weatherPlace.x, weatherPlace.y);
  // Without the opening stories, the weather is still set and the heroes still enter.
  if (run().playRoundStartEvent) {
    RecordManager::Instance()->PlayEvent(RecordTypes::DEFENCE_ROUND_START, presentRound());
    co_await tell(DefenceWaveScript::DEFENCE_BEFORE);
    co_await camera()->playBlendingToDefault();
    // In the default camera's view, the slots at the lower edge of the screen would cover the heroes' entrance.
    camera()->playGameCamera();
  }
  co_await seconds(hmanager->HeroAppear());
}

Sequence DefencePlayController::playRoundStartEvent() const { return tell(DefenceWaveScript::WAVE_BEFORE); }

Sequence DefencePlayController::waveStartEvent(int waveNo) const {
  const std::vector<int> ids = storiesOf(waveNo);
  co_await until([this] { return !isPlayingBossDirection; });
  // An event that is still playing is cut short to make room for this wave's stories.
  if (hub()->stageEvent->IsEventPlaying()) hub()->stageEvent->Done();
  co_await seconds(waveStoryDelay);
  // Each story is started only when the one before has ended, whereas tell hands over the whole
  // list at once.
  for (const int id : ids) {
    DefenceManager::StageEvent(StageEventScript::DEFENCE_KIND::WAVE_EVENT, id);
    co_await DefenceManager::waitForStory();
  }
}

Sequence DefencePlayController::playRoundEndEvent() const {
  // The stories of the last wave are told to their end before those that close the round.
  co_await until([this] { return !coWaveStartEvent.running(); });
  co_await DefenceManager::waitForStory();
  if (!isGivenUp) co_await tell(DefenceWaveScript::WAVE_AFTER);
}

// ---- End of the run

// Also called when a supply box is destroyed, as for an enemy. That can happen before the last wave has begun, so
// `hasLastWaveBegun` is checked.
void DefencePlayController::CheckGameEnd(bool immediatelyDefeat, bool isBlue) {
  if (isOver) return;
  // The outcome is Defeat if the round's time has run out, and Abort otherwise, as when the player
  // gives up.
  if (immediatelyDefeat) return endRun(hub()->gameTimeManager->IsRoundTimeOver() ? Defeat : Abort);

  const bool isPartyDown = hmanager->CheckBlueDefeat();
  // If an enemy's fall is reported while the whole party is down, neither is true and the run
  // stays open until the call with isBlue.
  const bool isLost = isBlue && isPartyDown, isWon = !isPartyDown && hasLastWaveBegun && isMobDefeat();
  if (!isLost && !isWon) return;
  // Set before the ending starts, so that further calls return above and a run gets one ending.
  isOver = true;
  hub()->battleManager->CloseExitPopup();
  start(isWon ? defenceWin() : defenceDefeat());
}

bool DefencePlayController::delaysLeaving() {
  if (!isRoundHeld) return isResultPending();
  hub()->stageEvent->Done();
  return true;
}

// If the round's last enemy has fallen, the round counts: its report is sent first, and the remaining stories are
// skipped.
bool DefencePlayController::giveUp() {
  const bool isFirstRound = presentRound() <= run().startRound;
  // In a run from round 31, giving up within round 31 returns false until its last enemy has
  // fallen. From round 32 on it is accepted.
  if (isOver || (isFirstRound && !isRoundHeld)) return false;
  isGivenUp = true;
  if (isRoundHeld)
    hub()->stageEvent->Done();
  else
    CheckGameEnd(true, true);
  return true;
}

Sequence DefencePlayController::defenceWin() {
  co_await playRoundEndEvent();
  co_await reportRound(true);
  // isRefused is read only after the report, since a refused report turns the win into an Abort.
  endRun(run().isRefused ? Abort : Win);
}

Sequence DefencePlayController::defenceDefeat() {
  co_await reportRound(false);
  endRun(Defeat);
}

void DefencePlayController::endRun(int outcome) {
  Command::send(object(), commands::DefenceRound{run().round});
  sendOutcome(outcome);
}

void DefencePlayController::commandPlayHeroScene(const commands::Ending& ending) {
  coWaveStartEvent.stop();
  // The card selection may still be open when the run ends.
  if (run().warDefenceBuffSelect) run().warDefenceBuffSelect->deactive();
  if (ending.outcome == Win || ending.outcome == Defeat) return WarIslandPlayController::commandPlayHeroScene(ending);
  abortDefence();
}

void DefencePlayController::abortDefence() {
  if (hub()->ResultUIManager->object().active()) return;
  SetGameEnd();
  hub()->gameTimeManager->SetDefaultTimeScale();  // the result screen can't open while the battle is paused
  // Without this the loop would go on to further waves behind the result screen.
  coPlayWave.stop();
  StageAIHandler::pauseAllAI();
  hub()->stageEvent->Done();
  hub()->HeroHPUICanvas->setActive(false);
  CommandManager::Instance()->close();
  hub()->soundMananger->PlayResultUISound(false);
  SetResult(false);
}

// If the run is repeated, the result includes the rounds of the runs before.
void DefencePlayController::SetResult(bool isWin) {
  hub()->ResultUIManager->ResultOn(BatterySavingManager::Instance()->GetResultData(), isWin);
  if (run().isRefused || isGivenUp) hub()->ResultUIManager->StopAutoRetry();
}
