// The scene master: knows which kind of scene is loaded, loads the next one behind a loading panel, and keeps what a
// battle must know of itself while its scene is built. Every battle starts here, with its price and its repeats.
//   GameMaster::Instance()->SceneToUIFlow(View::hero);
#pragma once

#include <array>
#include <string>
#include <vector>

#include "battle/commands/command_mode.h"
#include "battle/loading/scene_type.h"
#include "core/base/game_object.h"
#include "core/base/singleton.h"
#include "core/ui/view.h"
#include "data/player/lineup_manager.h"
#include "data/tables/research_kind.h"
#include "data/tables/stage_data_script.h"

class HeroData;
class LoadingScenePrefab;
class StagePlayController;
struct DefenceStart;
struct FriendlyStart;
struct HeroInfo;
struct LeagueStart;
struct StageStart;
struct SummonStart;

class GameMaster : public Singleton<GameMaster>, public SceneTypes {
  COMPONENT(GameMaster, Singleton<GameMaster>)

  // The kind of scene that is loaded or being loaded. It changes as a load begins, while the old scene still stands,
  // and is UIFLOW already in the start scene.
  SceneType LoadedScene = UIFLOW;
  bool isLoadingComplete = true;
  CommandModes::Mode Mode = CommandModes::RECODING;  // of the next battle

  // A request that comes while a scene loads is dropped. `view` and `initData` say what the lobby opens with.
  void LoadScene(SceneType sceneType, View view = View::main, const std::string& initData = "",
                 CommandModes::Mode mode = CommandModes::RECODING);
  // Also sets which physics layers meet in that scene.
  std::string GetSceneName(SceneType sceneType, int stage) const;
  // The last battle has gone: now the loaded scene's mode holds.
  void handOverMode() const;
  // The battle's units are placed: it may begin.
  void hideLoadingPanel() { isLoadingComplete = true; }
  void commandStartDirection();

  // The loading panel lies above everything while a scene loads.
  GameObject LoadingPanel;
  engine::Ref<::LoadingScenePrefab> LoadingScenePrefab;
  GameObject LoadingPanelDark;  // a curtain until it is there
  GameObject battleResource;    // the battle screen

  // The battle. Whoever starts one sets these before the scene loads.
  int SelectedStageID = 0;   // on the world map
  int SelectedStageNow = 0;  // its part, or the level of a challenge
  int nowPlayingStage = 0;   // how far the player was in it when the battle began
  bool IsChallenge = false;
  std::string Seed;
  int enemyLeagueGrade = 0;
  std::string friendlyEnemyName;
  bool isBattleCameraFix = false;  // the player's choice in the battle's menu

  void SetSelectedStage(int stage_id) { SelectedStageID = stage_id; }
  TableRow<StageDataScript> GetSelectedStageData() const { return StageDataScript::GET(SelectedStageID); }
  bool IsUnlockStage(int stage_id) const;
  std::string GetNowPlayWorldProgress() const;
  // Of the battle that stands.
  static bool IsPVP();
  static bool IsWaveType();

  // Starting a battle: the player confirms the price, the server is asked, and its reply loads the scene.
  void BattleStart(LineupManager::KIND lineup_kind);
  void SceneToWorldWithQuestion();
  void SceneToLeagueWithQuestion();
  void SceneToDefenceWithQuestion();
  void SceneToSummonWithQuestion();
  void SceneToFriendlyWithQuestion();
  // Without a question. `isStart` is false for a repeat.
  void SceneToWorld(bool isStart);
  void SceneToLeague(bool isStart);
  void SceneToDefence(bool isStart);
  void SceneToSummon(bool isStart);
  void SceneToFriendly(bool isStart);
  void SceneToConquest();
  void NextStage();  // the next part of the selected stage, unless it is completed

  // The server's replies.
  void Started(const StageStart& reply);
  void Started(const LeagueStart& reply);
  void Started(const DefenceStart& reply);
  void Started(const SummonStart& reply);
  void Started(const FriendlyStart& reply);

  // In gold, for so many battles in a row.
  int GetBattleCost(SceneType scene, int tryCount) const;
  // `value` times each try's number, from tryCount on.
  static int GetCost(int value, int tryCount, int count);
  // What is left of the summon boss, in percent: 0 only when nothing is.
  static int GetSummonHPRate(int curHP, int totHP);
  int GetSummonHPRate() const;

  using Names = std::vector<std::string>;
  using Heroes = std::vector<engine::SharedRef<HeroData>>;
  static Names GetTeamPrefabStrings(const Heroes& heroes);
  static Names GetTeamPrefabStrings(const std::vector<HeroInfo>& heroes);

  // Repeats that follow the present battle by themselves, counted for each line-up. Without a kind: that of the scene.
  static const int MAX_RETRY_COUNT;
  LineupManager::KIND GetLineupKind() const;  // MAX in the lobby and in conquests
  int IncRetry(LineupManager::KIND kind);     // the new count; -1 when it can't change
  int DecRetry(LineupManager::KIND kind);
  void DecRetry() { retry = defaultRetryCounts; }
  bool CheckRetry(LineupManager::KIND kind);  // takes one; false when there is none
  bool CheckRetry() { return CheckRetry(GetLineupKind()); }
  int GetRetryCount(LineupManager::KIND kind) const { return retry[kind]; }
  int GetRetryCount() const { return GetRetryCount(GetLineupKind()); }
  int GetLastRetryCount(LineupManager::KIND kind) const { return lastRetryCount[kind]; }  // as the run began
  int GetLastRetryCount() const { return GetLastRetryCount(GetLineupKind()); }
  int lastRetryCountToday(LineupManager::KIND kind) const;  // no more of them than the day has left
  void SetLastRetry(LineupManager::KIND kind) { retry[kind] = lastRetryCountToday(kind); }  // the whole run again
  void SetLastRetry() { SetLastRetry(GetLineupKind()); }
  bool IsFirstAutoBattle() const { return GetRetryCount() == GetLastRetryCount(); }
  int GetAutoCount(bool isStart, LineupManager::KIND kind) const { return isStart ? retry[kind] + 1 : 0; }
  bool IsAutoPlaying() const { return isAutoPlaying; }

  // Ways into the lobby, from a battle or from within.
  void SceneToUIFlow(View view = View::main, const std::string& initData = "") { LoadScene(UIFLOW, view, initData); }
  void SceneToStageView() { SceneToUIFlow(View::world); }
  void SceneToStageViewForPopupAlarm(int giver);  // whose thanks wait there
  void SceneToClickSchoolView(int id);
  void SceneToWeeklyRewardView();
  void SceneToMonthlyRewardView();
  void SceneToMessageForPush();
  void ToMessage(float delayTime);
  void ToMission(float delayTime);
  void ToResearch(ResearchKinds::KIND kind);
  void ToConquestPartyRoom();
  void SceneToConquestMain() { SceneToUIFlow(View::conquest_main); }
  void ToWarIslandSelection();
  void ToLeagueSelection();
  void ToClanSelection();
  bool isJumping() const { return jumping.running(); }

  // For buttons that must not act twice: ask, then note the real time.
  bool IsClickAble() const;
  double LastClickTime = 0;

  static constexpr double NEXT_SESSION_CHECK_TIME = 1200;  // seconds

  void onCreated() override;
  void onFrame() override;

 private:
  using Counts = std::array<int, LineupManager::MAX + 1>;

  static engine::Ref<StagePlayController> PlayController();  // none before the first battle

  // Loading.
  engine::Sequence keepOnTheWay(engine::Sequence load);
  engine::Sequence CallSceneLoad(std::string sceneName, View view, std::string initData);
  engine::Sequence CallSceneLoadSame();
  void showPanel();
  engine::Sequence openBattle();
  engine::Sequence openLobby(View view, std::string initData);
  engine::Sequence finish(View view);
  engine::Sequence Fade(GameObject go, bool isIn);
  void reach(const char* step, float gauge);
  void showWayOn();

  // Battles.
  void SceneToBattle(const std::string& msgKey, SceneType scene, LineupManager::KIND kind,
                     void (GameMaster::*begin)(bool));
  void countRun(bool isStart, LineupManager::KIND kind);
  void SetSummonLoadingSceneInfo() const;
  template <class Reply>
  void toDuel(SceneType scene, LineupManager::KIND kind, const Reply& reply);
  void toBattle(SceneType scene);
  int limitOf(LineupManager::KIND kind) const;

  engine::Sequence jump(View view, std::string initData, std::function<void()> go);
  void goOrLoad(View view, const std::string& initData = "");
  void leaveTo(View view);
  static void closePausedTutorial();
  void answerBackKey();
  void answerBackKeyInBattle();

  engine::SequenceHandle loading, jumping;
  const char* loadingStep = "";
  double sessionCheckTime = 0;  // real time

  Counts retry{}, lastRetryCount{}, defaultRetryCounts{};
  bool isAutoPlaying = false;
};
