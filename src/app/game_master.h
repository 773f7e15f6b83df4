// Changes scenes: loads the next one behind a loading panel, and holds the data with which a battle is built. It also
// starts all battles, with their prices and repetitions.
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

class HeroData;
class LoadingScenePrefab;
class StageDataScript;
class StagePlayController;
struct DefenceStart;
struct FriendlyStart;
struct HeroInfo;
struct LeagueStart;
struct StageStart;
struct SummonStart;

class GameMaster : public Singleton<GameMaster>, public SceneTypes {
  COMPONENT(GameMaster, Singleton<GameMaster>)

  // The kind of scene that is loaded or loading. It changes at the start of a load, while the old scene still exists.
  // In the start scene it is UIFLOW.
  SceneType LoadedScene = UIFLOW;
  bool isLoadingComplete = true;
  CommandModes::Mode Mode = CommandModes::RECODING;  // mode of the command bus in the next battle

  // Ignored while another scene is loading. `view` and `initData` select the lobby's first view.
  void LoadScene(SceneType sceneType, View view = View::main, const std::string& initData = "",
                 CommandModes::Mode mode = CommandModes::RECODING);
  // Also sets which physics layers collide in that scene.
  std::string GetSceneName(SceneType sceneType, int stage) const;
  // Sets battleMode() for LoadedScene. Called when the last battle no longer runs.
  void handOverMode() const;
  // Called when the battle's units are placed, so that it can start.
  void hideLoadingPanel() { isLoadingComplete = true; }
  void commandStartDirection();

  // Covers everything while a scene loads.
  GameObject LoadingPanel;
  engine::Ref<::LoadingScenePrefab> LoadingScenePrefab;
  GameObject LoadingPanelDark;  // covers the old scene until LoadingPanel has faded in
  GameObject battleResource;    // copy of BattleManager.template: the battle's managers, cameras, field and interface

  // Data of the battle. They are set before its scene loads.
  int SelectedStageID = 0;   // the stage on the world map
  int SelectedStageNow = 0;  // part of the stage, or level of the challenge
  int nowPlayingStage = 0;   // the player's progress in the stage when the battle started
  bool IsChallenge = false;
  std::string Seed;
  int enemyLeagueGrade = 0;
  std::string friendlyEnemyName;
  bool isBattleCameraFix = false;  // the player's choice in the battle's menu

  void SetSelectedStage(int stage_id) { SelectedStageID = stage_id; }
  engine::SharedRef<const StageDataScript> GetSelectedStageData() const;
  bool IsUnlockStage(int stage_id) const;
  std::string GetNowPlayWorldProgress() const;
  // These describe the current battle.
  static bool IsPVP();
  static bool IsWaveType();

  // Start a battle: ask the player to confirm a price or a run of battles, and send the request. Its reply loads the
  // scene.
  void BattleStart(LineupManager::KIND lineup_kind);
  void SceneToWorldWithQuestion();
  void SceneToLeagueWithQuestion();
  void SceneToDefenceWithQuestion();
  void SceneToSummonWithQuestion();
  void SceneToFriendlyWithQuestion();
  // Send the request without a question. `isStart` is false for a repetition and for the next part of a stage.
  void SceneToWorld(bool isStart);
  void SceneToLeague(bool isStart);
  void SceneToDefence(bool isStart);
  void SceneToSummon(bool isStart);
  void SceneToFriendly(bool isStart);
  void SceneToConquest();  // loads the scene at once: the server has already allowed the battle
  void NextStage();        // starts the next part of the selected stage, unless the stage is completed

  // Handle the server's replies.
  void Started(const StageStart& reply);
  void Started(const LeagueStart& reply);
  void Started(const DefenceStart& reply);
  void Started(const SummonStart& reply);
  void Started(const FriendlyStart& reply);

  // Price in gold of `tryCount` battles in a row.
  int GetBattleCost(SceneType scene, int tryCount) const;
  // Returns the sum of the prices of `count` tries, from number tryCount on. The price of a try is `value` times its
  // number.
  static int GetCost(int value, int tryCount, int count);
  // Remaining hit points of a raid's boss in percent; 0 only if it has none.
  static int GetSummonHPRate(int curHP, int totHP);
  int GetSummonHPRate() const;

  using Names = std::vector<std::string>;
  using Heroes = std::vector<engine::SharedRef<HeroData>>;
  static Names GetTeamPrefabStrings(const Heroes& heroes);
  static Names GetTeamPrefabStrings(const std::vector<HeroInfo>& heroes);

  // Automatic repetitions that are left in a run of battles, by line-up. Without an argument: for the scene's line-up.
  static const int MAX_RETRY_COUNT;
  LineupManager::KIND GetLineupKind() const;  // MAX in the lobby and in conquests
  bool canIncRetry(LineupManager::KIND kind) const;
  int IncRetry(LineupManager::KIND kind);  // returns the new count; -1 if the limit is reached
  int DecRetry(LineupManager::KIND kind);
  void DecRetry() { retry = defaultRetryCounts; }  // clears the repetitions of all line-ups
  bool CheckRetry(LineupManager::KIND kind);       // uses one repetition; false if there is none
  bool CheckRetry() { return CheckRetry(GetLineupKind()); }
  int GetRetryCount(LineupManager::KIND kind) const { return retry[kind]; }
  int GetRetryCount() const { return GetRetryCount(GetLineupKind()); }
  int GetLastRetryCount(LineupManager::KIND kind) const { return lastRetryCount[kind]; }  // at the start of the run
  int GetLastRetryCount() const { return GetLastRetryCount(GetLineupKind()); }
  int lastRetryCountToday(LineupManager::KIND kind) const;  // limited by the plays that are left today
  // Allows as many repetitions as the last run had, so that the player can repeat it.
  void SetLastRetry(LineupManager::KIND kind) { retry[kind] = lastRetryCountToday(kind); }
  void SetLastRetry() { SetLastRetry(GetLineupKind()); }
  bool IsFirstAutoBattle() const { return GetRetryCount() == GetLastRetryCount(); }
  int GetAutoCount(bool isStart, LineupManager::KIND kind) const { return isStart ? retry[kind] + 1 : 0; }
  bool IsAutoPlaying() const { return isAutoPlaying; }

  // Lead to the lobby's views, from a battle or within the lobby.
  void SceneToUIFlow(View view = View::main, const std::string& initData = "") { LoadScene(UIFLOW, view, initData); }
  void SceneToStageView() { SceneToUIFlow(View::world); }
  void SceneToStageViewForPopupAlarm();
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

  // Protect buttons against double clicks: check IsClickAble, then set LastClickTime to the present real time.
  bool IsClickAble() const;
  double LastClickTime = 0;

  static constexpr double NEXT_SESSION_CHECK_TIME = 1200;  // seconds

  void onCreated() override;
  void onFrame() override;

 private:
  using Counts = std::array<int, LineupManager::MAX + 1>;

  static engine::Ref<StagePlayController> PlayController();  // nullptr before the first battle

  // ---- Loading
  engine::Sequence loadOrShowFailure(engine::Sequence load);
  engine::Sequence CallSceneLoad(std::string sceneName, View view, std::string initData);
  engine::Sequence CallSceneLoadSame();
  void showPanel();
  engine::Sequence openBattle();
  engine::Sequence openLobby(View view, std::string initData);
  engine::Sequence closePanel();
  void finish(View view);
  engine::Sequence Fade(GameObject go, bool isIn);
  void setLoadingStep(const char* step, float gauge);
  void showLoadingFailure();

  // ---- Battles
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
