#include "app/game_master.h"
#include "core/ui/popup.h"
#include "engine/scene/world.h"
#include "lobby/main_board.h"
#include "lobby/main_views.h"
#include "lobby/ui_view_manager.h"
#include "research/research_script.h"
#include "rewards/weekly/weekly_reward_view.h"
#include "tutorial/tutorial_manager.h"

using namespace engine;

namespace {

// A notice may be answered while the lobby is on its way: then the jump waits for it.
Sequence inLobby(std::function<void()> jump) {
  const Ref<GameMaster> master = GameMaster::Instance();
  const auto isLoading = [master] { return master->LoadingPanel && master->LoadingPanel->active(); };
  co_await until([&] { return master->LoadedScene != GameMaster::UIFLOW || !isLoading(); });
  if (UIViewManager::Instance()) jump();
}

// One that tells of a lost connection takes the lobby with it.
bool staysWithoutPopup() {
  PopupManager::Instance()->ClosePopup();
  return bool(UIViewManager::Instance());
}

}  // namespace

// Within the lobby the topmost popup goes, and the view changes. From a battle the lobby is loaded with that view.
void GameMaster::goOrLoad(View view, const std::string& initData) {
  if (LoadedScene != UIFLOW) return LoadScene(UIFLOW, view, initData);
  start(inLobby([view, initData] {
    if (staysWithoutPopup()) UIViewManager::Instance()->GoView(view, initData);
  }));
}

void GameMaster::SceneToStageViewForPopupAlarm(int giver) {
  const std::string initData = std::to_string(giver);
  if (LoadedScene != UIFLOW) return SceneToUIFlow(View::world, initData);
  start(inLobby([initData] { UIViewManager::Instance()->GoView(View::world, initData); }));
}

void GameMaster::SceneToClickSchoolView(int id) {
  if (LoadedScene != UIFLOW) return SceneToUIFlow(View::main, MainViews::BuildInitData(false, "ClickSchool", id));
  start(inLobby([id] {
    if (!staysWithoutPopup()) return;
    UIViewManager::Instance()->GoMain();
    findFirst<MainBoard>(SceneObject::Search::All)->GoClickSchool(id);
  }));
}

void GameMaster::SceneToWeeklyRewardView() { goOrLoad(View::weekly_reward, WeeklyRewardView::BuildInitData(0, 0, 0)); }
void GameMaster::SceneToMonthlyRewardView() { goOrLoad(View::weekly_reward, WeeklyRewardView::BuildInitData(1, 0, 0)); }

// A push message takes nobody out of a battle, nor past the login.
void GameMaster::SceneToMessageForPush() {
  if (LoadedScene == UIFLOW && UIViewManager::Instance()) goOrLoad(View::message, "message");
}

void GameMaster::ToMessage(float delayTime) {
  after(delayTime, [this] { goOrLoad(View::message, "record"); });
}
void GameMaster::ToMission(float delayTime) {
  after(delayTime, [this] { goOrLoad(View::mission); });
}
void GameMaster::ToResearch(ResearchScript::KIND kind) { goOrLoad(View::research, nameOf(kind)); }

void GameMaster::ToConquestPartyRoom() {
  if (LoadedScene != UIFLOW) return SceneToConquestMain();
  // The server's word may come while the lobby is still loading.
  if (const auto views = UIViewManager::Instance()) views->GoView(View::conquest_main);
}

void GameMaster::ToWarIslandSelection() { leaveTo(View::WarIsland); }
void GameMaster::ToLeagueSelection() { leaveTo(View::league); }
void GameMaster::ToClanSelection() { leaveTo(View::clan_main); }

void GameMaster::leaveTo(View view) {
  SceneToUIFlow(view);
  closePausedTutorial();
}

// It goes on once the next scene is there.
void GameMaster::closePausedTutorial() {
  if (TutorialManager::Instance()->isPause) TutorialManager::Instance()->close(false);
}
