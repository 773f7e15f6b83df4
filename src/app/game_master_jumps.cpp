#include "app/game_master.h"
#include "battle/flow/current_battle.h"
#include "battle/flow/stage_play_controller.h"
#include "core/base/interruptions.h"
#include "core/ui/popup.h"
#include "engine/scene/world.h"
#include "lobby/main_board.h"
#include "lobby/main_views.h"
#include "lobby/ui_view_manager.h"
#include "modes/start_requests.h"
#include "modes/war_island/conquest/conquest_party_manager.h"
#include "research/research_script.h"
#include "rewards/result/result_ui_manager.h"
#include "rewards/weekly/weekly_reward_view.h"
#include "tutorial/tutorial_manager.h"

using namespace engine;

namespace {

// What is open in the lobby closes before a jump as by the back key.
constexpr int mostSteps = 8;
constexpr float stepTime = 0.25;  // seconds

// What greets at home would open as the last window closes, and be closed with the others.
struct ClosingWindows {
  ClosingWindows() { ++underWay; }
  ~ClosingWindows() { --underWay; }
  static inline int underWay = 0;
};
[[maybe_unused]] const int telling = tellMoment(Moment::Window, [] { return ClosingWindows::underWay > 0; });

}  // namespace

// From a battle the lobby is loaded with that view; within the lobby `go` turns to it. What is won already is reported
// first, or it would bring nothing, and a hero is given all that he was promised. A scene that is on its way takes no
// order yet, nor one that has been asked for, nor a lobby that changes its screens.
Sequence GameMaster::jump(View view, std::string initData, std::function<void()> go) {
  const auto isInLobby = [this] { return LoadedScene == UIFLOW; };
  const auto isSettled = [] {
    const Ref<StagePlayController> battle = PlayController();
    return !battle || (!battle->delaysLeaving() && !battle::hub()->ResultUIManager->isEquipping());
  };
  const auto mayLeave = [=, this] { return !loading.running() && !isBattleAskedFor() && isSettled(); };
  co_await until([=] { return isInLobby() || mayLeave(); });
  if (!isInLobby()) co_return SceneToUIFlow(view, initData);

  const auto isBusy = [this] {
    const Ref<UIViewManager> views = UIViewManager::Instance();
    return (LoadingPanel && LoadingPanel->active()) || (views && views->IsChangingView());
  };
  const auto whenReady = [=] { return !isInLobby() || !isBusy(); };
  co_await until(whenReady);
  // The last page of a conquest closes by leaving the party.
  const bool closesWindows = view != View::conquest_main || !ConquestPartyManager::Instance()->isGameOpen();
  // Some take several steps, as a lesson that first puts its remark away, and most a moment to go. One that tells of a
  // lost connection takes the lobby with it.
  std::optional<ClosingWindows> closing(std::in_place);
  for (int step = 0; closesWindows && step < mostSteps && PopupManager::Instance()->ClosePopup(); ++step) {
    co_await realSeconds(stepTime);
    co_await until(whenReady);
  }
  closing.reset();
  if (UIViewManager::Instance()) go();
}

void GameMaster::goOrLoad(View view, const std::string& initData) {
  start(jump(view, initData, [view, initData] { UIViewManager::Instance()->GoView(view, initData); }));
}

void GameMaster::SceneToStageViewForPopupAlarm(int giver) { goOrLoad(View::world, std::to_string(giver)); }

void GameMaster::SceneToClickSchoolView(int id) {
  start(jump(View::main, MainViews::BuildInitData(false, "ClickSchool", id), [id] {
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

void GameMaster::ToConquestPartyRoom() { goOrLoad(View::conquest_main); }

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
