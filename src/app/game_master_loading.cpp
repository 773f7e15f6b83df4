// Changes of scene. They use real time, as they may start while a battle is paused.
#include <malloc.h>

#include <stdexcept>

#include "app/game_end.h"
#include "app/game_master.h"
#include "app/loading_scene_prefab.h"
#include "battle/commands/command.h"
#include "battle/commands/command_manager.h"
#include "battle/flow/stage_play_controller.h"
#include "battle/hud/battery_saving_manager.h"
#include "battle/hud/battle_loading_scene_prefab.h"
#include "battle/hud/battle_manager.h"
#include "battle/loading/battle_loader.h"
#include "battle/loading/map_setting_manager.h"
#include "community/chat/chatting_popup_manager.h"
#include "core/assets/asset_bundle_cdn_manager.h"
#include "core/assets/object_pool.h"
#include "core/assets/resources.h"
#include "core/base/pool.h"
#include "core/base/setting_manager.h"
#include "core/sound/sound_manager.h"
#include "core/tables/lang.h"
#include "core/ui/popup_message.h"
#include "data/player/lineup_requests.h"
#include "engine/data/scene_file.h"
#include "engine/scene/clock.h"
#include "engine/scene/scenes.h"
#include "engine/scene/world.h"
#include "engine/ui/canvas.h"
#include "events/event_record.h"
#include "lobby/top_panel.h"
#include "lobby/ui_view_manager.h"
#include "services/firebase_manager.h"
#include "services/google_play_manager.h"
#include "tutorial/tutorial_manager.h"

using namespace engine;

namespace {

// All times are in seconds.
constexpr float fadeTime = 0.5f;
constexpr float longestFadeStep = 0.05f;  // longest step of a fade, as a slow frame would otherwise end it at once
constexpr float lobbyTime = 2;            // time for the lobby's views to get their data from the server
constexpr float openingDelay = 0.1f;      // from the placing of the last unit until the loading panel fades
constexpr double setUpLimit = 60;         // a battle that takes longer to set up has failed

void endSounds() {
  const Ref<SoundManager> sounds = SoundManager::instance();
  if (!sounds) return;
  sounds->EndBGM();
  sounds->EndBGE();
}

void resumeTutorial() {
  const Ref<TutorialManager> tutorial = TutorialManager::Instance();
  if (tutorial->isPause)
    tutorial->goTutorialNext();
  else if (const int step = tutorial->getActiveTutorialID(); step > 0)
    tutorial->goTutorialIndex(step);
}

// Loads the scene's assets while the panel fades in, some in each frame. What is still missing is loaded with the
// scene.
Sequence readAhead(std::string sceneName) {
  constexpr std::size_t frames = 12;  // fewer than a fade takes at 30 frames per second
  const std::vector<AssetName> assets = assetsOfScene(sceneName);
  for (std::size_t i = 0; i < assets.size(); ++i) {
    if (i % (assets.size() / frames + 1) == 0) co_await nextFrame();
    findAsset(assets[i].path, *assets[i].kind);
  }
}

void hide(const GameObject& object) {
  if (object) object->setActive(false);
}

}  // namespace

void GameMaster::LoadScene(SceneType sceneType, View view, const std::string& initData, CommandManager::Mode mode) {
  if (loading.running()) return logWarning(nameOf(sceneType) + " must wait: " + nameOf(LoadedScene) + " still loads");
  const std::string scene = GetSceneName(sceneType, SelectedStageID);
  // A league battle can follow a friendly one in the same arena.
  const bool sameKind = sceneType == LoadedScene || sceneType == LEAGUE;
  const bool inPlace = sceneType != UIFLOW && sameKind && scene == activeSceneName();

  LoadedScene = sceneType;
  Mode = mode;
  if (sceneType == UIFLOW) DecRetry();
  SettingManager::Instance()->setFps();
  FirebaseManager::Instance()->Analytics->SendView(nameOf(sceneType), "1");
  loading = start(loadOrShowFailure(inPlace ? CallSceneLoadSame() : CallSceneLoad(scene, view, initData)));
}

// If loading fails, shows the player a way out instead of an endless loading panel.
Sequence GameMaster::loadOrShowFailure(Sequence load) {
  try {
    co_await std::move(load);
    co_return;
  } catch (...) {
    logCaught("loading " + nameOf(LoadedScene) + ", at " + loadingStep);
  }
  showLoadingFailure();
}

// Offers to return to the lobby if a battle fails to load, or to restart if the lobby does.
void GameMaster::showLoadingFailure() {
  const bool fromBattle = LoadedScene != UIFLOW;
  const auto goOn = [this, fromBattle] {
    if (fromBattle)
      SceneToUIFlow();
    else
      GameEnd::DestorySingletonAndGameStart();
  };
  const std::string text = Lang::MSG(fromBattle ? "LOADING_FAILED_BATTLE" : "LOADING_FAILED_LOBBY");
  const bool told = guarded("the way on", [&] { PopupMessage::MSG_TOP_PARENT("", text, true, goOn); });
  if (!told) after(0, goOn);  // after this load has ended
}

// Sets the name of the next step, for the log, and the progress bar.
void GameMaster::setLoadingStep(const char* step, float gauge) {
  loadingStep = step;
  if (LoadingScenePrefab) LoadingScenePrefab->setLoadingGauge(gauge);
}

Sequence GameMaster::CallSceneLoad(std::string sceneName, View view, std::string initData) {
  isLoadingComplete = false;
  endSounds();

  loadingStep = "the curtain";
  destroy(LoadingPanelDark);
  LoadingPanelDark = copy(Resources::Load<SceneObject>("LoadingDark"), object());
  LoadingPanelDark->setActive(true);
  start(Fade(LoadingPanelDark, true));
  co_await nextFrame();  // lets the curtain begin to fall before the next steps block the frame

  loadingStep = "the scene's content";
  Resources::assetManager->SearchScene(sceneName);

  loadingStep = "the loading panel";
  destroy(LoadingPanel);
  const char* const panel = LoadedScene == UIFLOW ? "LoadingScenePrefab" : "BattleLoadingScenePrefab";
  LoadingPanel = copy(Resources::Load<SceneObject>(panel), object());
  showPanel();
  const SequenceHandle ahead = LoadedScene == UIFLOW ? start(readAhead(sceneName)) : SequenceHandle();
  co_await Fade(LoadingPanel, true);
  ahead.stop();

  BatterySavingManager::Instance()->ResetMode();
  setLoadingStep("the old scene", 0.1f);
  hide(battleResource);
  Scenes::clear();  // until now the old scene was running behind the panel, and needed its content and the pool
  handOverMode();
  AssetBundleCDNManager::clearLastScene();
  ObjectPool::Instance()->init();
  ObjectPool::Instance()->isPooling = false;
  hide(LoadingPanelDark);
  hide(TutorialManager::Instance()->object());

  malloc_trim(0);  // returns the old scene's memory, which is fragmented, to the system
  setLoadingStep("the new scene", 0.2f);
  const SceneLoad load = loadSceneAsync(sceneName);
  co_await load;
  if (load.failed()) throw std::runtime_error("scene " + sceneName + " can't be opened");

  setLoadingStep("the pools", 0.4f);
  TutorialManager::Instance()->object().setActive(true);
  PoolManager::Instance().Dispose();
  ObjectPool::Instance()->isPooling = true;
  setTimeScale(1);
  if (LoadedScene == UIFLOW)
    co_await openLobby(view, initData);
  else
    co_await openBattle();
  finish(view);
}

// Restarts a battle in the scene of the last one.
Sequence GameMaster::CallSceneLoadSame() {
  isLoadingComplete = false;
  endSounds();

  loadingStep = "the loading panel";
  const Ref<ObjectPool> pool = ObjectPool::Instance();
  if (!LoadingPanel) LoadingPanel = copy(pool->loadingprefabs->getPrefab("BattleLoadingScenePrefab"), object());
  showPanel();
  LoadingPanel->getOrAdd<CanvasGroup>()->alpha = 1;
  LoadingPanel->get<BattleLoadingScenePrefab>()->Init();
  co_await nextFrame();  // draws the panel before the next steps block the frame

  BatterySavingManager::Instance()->ResetModeReload();
  setLoadingStep("the old battle", 0.1f);
  pool->ClearReuse();
  pool->isPooling = false;
  hide(battleResource);
  handOverMode();
  // Switches the tutorial off and on like a full load, but keeps its overlay.
  const Ref<TutorialManager> tutorial = TutorialManager::Instance();
  tutorial->object().setActive(false);
  tutorial->IsReloadNeed = false;
  tutorial->object().setActive(true);
  pool->isPooling = true;
  setTimeScale(1);

  setLoadingStep("the battle screen", 0.4f);
  co_await openBattle();
  finish(View::main);
}

void GameMaster::showPanel() {
  LoadingPanel->setActive(true);
  LoadingScenePrefab = LoadingPanel->get<::LoadingScenePrefab>();
  LoadingScenePrefab->SettingLoading();
}

Sequence GameMaster::openBattle() {
  loadingStep = "the battle screen";
  destroy(battleResource);
  battleResource = copy(ObjectPool::Instance()->loadingprefabs->getPrefab("BattleManager"), object());
  battleResource->setActive(true);
  battleResource->get<BattleManager>()->Load(BattleLoader::Entry::of(LoadedScene)->makeLoader());

  loadingStep = "the battle's set-up";
  const double limit = gameClock().realTime + setUpLimit;
  const Ref<MapSettingManager> setUp = battleResource->get<MapSettingManager>();
  co_await until(
      [this, setUp, limit] { return isLoadingComplete || setUp->hasEnded() || gameClock().realTime > limit; });
  if (!isLoadingComplete) throw std::runtime_error(setUp->hasEnded() ? "it broke off" : "it takes too long");

  co_await realSeconds(openingDelay);
  BatterySavingManager::Instance()->SetMode();
  setTimeScale(0);  // the battle waits until it can be seen
  co_await closePanel();
  setTimeScale(1);

  loadingStep = "the battle's opening";
  Command::send(Command::START_DIRECTION, PlayController()->object(), Command::commandStartDirection);
  CommandManager::Instance()->startDirectionLog();
}

Sequence GameMaster::openLobby(View view, std::string initData) {
  setLoadingStep("the lobby's view", 0.6f);
  const Ref<UIViewManager> views = UIViewManager::Instance();
  if (view == View::main)
    views->MainViewInitAction(initData);
  else
    views->GoView(view, initData);
  co_await realSeconds(lobbyTime);

  setLoadingStep("the tutorial", 0.8f);
  guarded("the tutorial after a load", resumeTutorial);
  setLoadingStep("the end", 0.9f);
  co_await closePanel();
}

Sequence GameMaster::closePanel() {
  setLoadingStep("the end", 1);
  malloc_trim(0);  // the same for what only the loading needed
  co_await Fade(LoadingPanel, false);
  hide(LoadingPanel);
}

// Ends the load. The scene is ready now, so failures of these steps are only logged.
void GameMaster::finish(View view) {
  guarded("the chat", [] { ChattingPopupManager::Instance()->ReloadChattingPanel(); });
  if (LoadedScene == UIFLOW) {
    isLoadingComplete = true;
    guarded("the lobby's notices", [] { TopPanel::Instance->CheckNotice(); });
    start(GooglePlayManager::Instance()->Achievement->coInit());
  }
  guarded("the music", [] {
    if (const Ref<SoundManager> sounds = SoundManager::instance()) sounds->StartBGM();
  });
  ObjectPool::Instance()->IsInit = true;
  if (LoadedScene == UIFLOW && view == View::main)
    guarded("the review question", [] { EventRecord::Instance()->EnableReviewQuestion(); });
}

// Fades an object in or out. Ends if the object is destroyed meanwhile.
Sequence GameMaster::Fade(GameObject go, bool isIn) {
  for (float shown = 0; go;) {
    go->getOrAdd<CanvasGroup>()->alpha = isIn ? shown : 1 - shown;
    if (shown == 1) co_return;
    co_await nextFrame();
    shown = std::min(1.f, shown + std::min(gameClock().realFrameTime, longestFadeStep) / fadeTime);
  }
}
