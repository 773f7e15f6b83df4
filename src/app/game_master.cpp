#include "app/game_master.h"

#include "app/game_end.h"
#include "battle/flow/current_battle.h"
#include "battle/flow/stage_play_controller.h"
#include "battle/hud/battery_saving_manager.h"
#include "battle/hud/battle_manager.h"
#include "battle/loading/battle_loader.h"
#include "battle/loading/battle_mode.h"
#include "core/base/engine_extensions.h"
#include "core/base/interruptions.h"
#include "core/ui/popup.h"
#include "data/player/user_data.h"
#include "data/tables/stage_data_script.h"
#include "engine/scene/clock.h"
#include "engine/scene/layers.h"
#include "engine/scene/scene_object.h"
#include "lobby/top_panel.h"
#include "lobby/ui_view_manager.h"
#include "modes/campaign/world/world_stage.h"
#include "modes/war_island/conquest/conquest_game_manager.h"
#include "modes/war_island/conquest/conquest_script.h"
#include "net/session_requests.h"
#include "rewards/result/result_ui_manager.h"
#include "tutorial/tutorial_manager.h"

using namespace engine;

REGISTER(GameMaster)

namespace {

// Physics layers that don't collide with each other in a raid.
constexpr int summonLayers[] = {8, 17};

[[maybe_unused]] const int telling =
    registerMoment(Moment::Loading, [] { return !GameMaster::Instance()->isLoadingComplete; });

constexpr double clickTime = 1;  // seconds during which a second click is ignored

std::string leagueScene(int grade) {
  if (grade >= 5) return "League_S";
  if (grade == 4) return "League_A";
  if (grade == 3) return "League_B";
  return "League";
}

TableRow<ConquestScript> selectedConquest() {
  return ConquestScript::GET(ConquestGameManager::Instance()->SelectStageId);
}

std::string conquestScene() {
  const TableRow<ConquestScript> stage = selectedConquest();
  switch (stage ? stage->stage_kind : ConquestScript::None) {
    case ConquestScript::NORMAL:
    case ConquestScript::RANDOM:
    case ConquestScript::BOSS:
    case ConquestScript::HIDDEN: return "stage_" + stage->map_name;
    case ConquestScript::CONTROL: return "WI_colosseum_01";
    case ConquestScript::NAMED: return "WI_ruins_01";
    default: return "UIFlow";
  }
}

}  // namespace

void GameMaster::onCreated() {
  sessionCheckTime = gameClock().realTime;
  handOverMode();  // resets the mode that an earlier GameMaster has set for its battle
}

// ---- Scenes

std::string GameMaster::GetSceneName(SceneType sceneType, int stage) const {
  setLayersMeet(summonLayers[0], summonLayers[1], sceneType != WARISLAND_SUMMON);
  switch (sceneType) {
    case STAGE: return "stage_" + std::to_string(stage);
    case LEAGUE: return leagueScene(enemyLeagueGrade);
    case WARISLAND_SUMMON: return "WI_ruins_01";
    case WARISLAND_DEFENCE: return "WI_colosseum_01";
    case FRIENDLY: return "League";
    case CONQUEST: return conquestScene();
    default: return "UIFlow";
  }
}

void GameMaster::handOverMode() const {
  const BattleLoader::Entry* const entry = BattleLoader::Entry::of(LoadedScene);
  BattleMode mode = entry ? entry->describe() : BattleMode();
  mode.stage = SelectedStageID;
  mode.stagePart = SelectedStageNow;
  mode.isChallenge = IsChallenge;
  setBattleMode(std::move(mode));
}

bool GameMaster::IsPVP() { return battleMode().isDuel; }
bool GameMaster::IsWaveType() { return battleMode().comesInWaves; }

Ref<StagePlayController> GameMaster::PlayController() { return battle::play(); }

void GameMaster::commandStartDirection() { PlayController()->StartBattleScene(); }

// ---- World stages

bool GameMaster::IsUnlockStage(int stage_id) const {
  return stage_id == 1 || UserData::Instance()->IsCompletedStage(stage_id - 1);
}

TableRow<StageDataScript> GameMaster::GetSelectedStageData() const { return StageDataScript::GET(SelectedStageID); }

std::string GameMaster::GetNowPlayWorldProgress() const {
  const TableRow<StageDataScript> stage = GetSelectedStageData();
  return stage ? WorldStage::GetStageProgress(*stage, nowPlayingStage) : "";
}

// ---- Every frame

void GameMaster::onFrame() {
  if (gameClock().realTime - sessionCheckTime > NEXT_SESSION_CHECK_TIME) {
    sessionCheckTime = gameClock().realTime;
    SessionCheck::Request();
  }
  if (EngineUtil::isBackKey()) answerBackKey();
}

// Ignores the key while a scene loads, in conquest battles, and in the start scene, which handles it itself.
void GameMaster::answerBackKey() {
  if (!isLoadingComplete || loading.running()) return;
  const Ref<UIViewManager> views = UIViewManager::Instance();
  if (LoadedScene == CONQUEST || (LoadedScene == UIFLOW && !views)) return;
  if (TutorialManager::Instance()->isPlayTutorial()) return GameEnd::Show();
  if (LoadedScene != UIFLOW) return answerBackKeyInBattle();
  if (PopupManager::Instance()->ClosePopup()) return;
  if (!views->IsMain()) return TopPanel::Instance->OnClickBackButton();
  // Ignores a second press while the view still changes to the main one.
  if (!views->IsChangingView()) GameEnd::Show();
}

// The result screen handles the key itself.
void GameMaster::answerBackKeyInBattle() {
  if (battle::hub()->ResultUIManager->object().active()) return;
  if (BatterySavingManager::Instance()->IsSavingMode()) return BatterySavingManager::Instance()->SetMode(false);
  if (PlayController()->isOver || PopupManager::Instance()->ClosePopup()) return;
  battleResource->get<BattleManager>()->ClickQuestionExitButton();
}

bool GameMaster::IsClickAble() const { return gameClock().realTime - LastClickTime > clickTime; }
