#include "app/game_master.h"
#include "battle/flow/stage_play_controller.h"
#include "core/base/interruptions.h"
#include "core/ui/ignore_clicks.h"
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

// Before a jump, open popups in the lobby are closed as by the back key. Some need several steps, e.g. a lesson with a
// remark, and most take a moment to close.
constexpr int mostSteps = 8;
constexpr float stepTime = 0.25f;  // seconds

// Keeps popups that open by themselves from doing so during a jump, as they would be closed again.
[[maybe_unused]] const int telling = registerMoment(Moment::Window, [] { return GameMaster::Instance()->isJumping(); });

}  // namespace

// Goes to a view of the lobby: loads the lobby if the player is in a battle, otherwise calls `go`. Invitations and
// notices can start a jump at any time, so it first waits for a running load, pending requests and the report of a
// finished battle.
Sequence GameMaster::jump(View view, std::string initData, std::function<void()> go) {
  co_await nextFrame();  // so that isJumping() returns true
  co_await until([this] {
    const Ref<StagePlayController> battle = LoadedScene == UIFLOW ? nullptr : PlayController();
    return !loading.running() && !IgnoreClicks::isOn() && !(battle && battle->delaysLeaving());
  });
  if (LoadedScene != UIFLOW) co_return SceneToUIFlow(view, initData);

  const auto isSettled = [] { return !UIViewManager::Instance() || !UIViewManager::Instance()->IsChangingView(); };
  co_await until(isSettled);
  for (int step = 0; step < mostSteps && PopupManager::Instance()->ClosePopup(); ++step) {
    co_await realSeconds(stepTime);
    co_await until(isSettled);
  }
  if (UIViewManager::Instance()) go();  // closing a popup may have restarted the game, if the connection was lost
}

void GameMaster::goOrLoad(View view, const std::string& initData) {
  jumping = start(jump(view, initData, [view, initData] { UIViewManager::Instance()->GoView(view, initData); }));
}

void GameMaster::SceneToStageViewForPopupAlarm() { goOrLoad(View::world); }

void GameMaster::SceneToClickSchoolView(int id) {
  jumping = start(jump(View::main, MainViews::BuildInitData(false, "ClickSchool", id), [id] {
    UIViewManager::Instance()->GoMain();
    findFirst<MainBoard>(SceneObject::Search::All)->GoClickSchool(id);
  }));
}

void GameMaster::SceneToWeeklyRewardView() { goOrLoad(View::weekly_reward, WeeklyRewardView::BuildInitData(0, 0, 0)); }
void GameMaster::SceneToMonthlyRewardView() { goOrLoad(View::weekly_reward, WeeklyRewardView::BuildInitData(1, 0, 0)); }

// Push messages are ignored during battles and before the login.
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

// The tutorial stays paused. It continues when the battle has ended, or when the lobby has loaded.
void GameMaster::closePausedTutorial() {
  if (TutorialManager::Instance()->isPause) TutorialManager::Instance()->close(false);
}
