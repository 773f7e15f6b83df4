#include "app/game_master.h"
#include "battle/flow/stage_play_controller.h"
#include "core/base/interruptions.h"
#include "core/ui/ignore_clicks.h"
#include "core/ui/popup.h"
#include "engine/scene/world.h"
#include "lobby/main_board.h"
#include "lobby/main_views.h"
#include "lobby/ui_view_manager.h"
#include "modes/war_island/conquest/conquest_party_manager.h"
#include "research/research_script.h"
#include "rewards/weekly/weekly_reward_view.h"
#include "tutorial/tutorial_manager.h"

using namespace engine;

namespace {

// What is open in the lobby closes before a jump as by the back key. Some windows take several steps, as a lesson that
// first puts its remark away, and most a moment to go.
constexpr int mostSteps = 8;
constexpr float stepTime = 0.25f;  // seconds

// What greets at home would open as the last window closes, and be closed with the others.
[[maybe_unused]] const int telling = tellMoment(Moment::Window, [] { return GameMaster::Instance()->isJumping(); });

}  // namespace

// From a battle the lobby is loaded with that view; within the lobby `go` turns to it. An invitation or a notice may
// lead away at any time, so what goes on ends first: a load, a request, the report of a battle that is decided.
Sequence GameMaster::jump(View view, std::string initData, std::function<void()> go) {
  co_await nextFrame();  // then `isJumping` holds
  co_await until([this] {
    const Ref<StagePlayController> battle = LoadedScene == UIFLOW ? nullptr : PlayController();
    return !loading.running() && !IgnoreClicks::isOn() && !(battle && battle->delaysLeaving());
  });
  if (LoadedScene != UIFLOW) co_return SceneToUIFlow(view, initData);

  const auto isSettled = [] { return !UIViewManager::Instance() || !UIViewManager::Instance()->IsChangingView(); };
  co_await until(isSettled);
  // The last page of a conquest closes by leaving the party.
  const bool closesWindows = view != View::conquest_main || !ConquestPartyManager::Instance()->isGameOpen();
  for (int step = 0; closesWindows && step < mostSteps && PopupManager::Instance()->ClosePopup(); ++step) {
    co_await realSeconds(stepTime);
    co_await until(isSettled);
  }
  if (UIViewManager::Instance()) go();  // a window may have told of a lost connection
}

void GameMaster::goOrLoad(View view, const std::string& initData) {
  jumping = start(jump(view, initData, [view, initData] { UIViewManager::Instance()->GoView(view, initData); }));
}

void GameMaster::SceneToStageViewForPopupAlarm(int giver) { goOrLoad(View::world, std::to_string(giver)); }

void GameMaster::SceneToClickSchoolView(int id) {
  jumping = start(jump(View::main, MainViews::BuildInitData(false, "ClickSchool", id), [id] {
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
