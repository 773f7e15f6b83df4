#include "lobby/ui_view_manager.h"

#include <algorithm>

#include "app/game_master.h"
#include "engine/base/log.h"
#include "engine/scene/scene_object.h"
#include "events/event_record.h"
#include "lobby/alarms/popup_alarm_manager.h"
#include "lobby/top_panel.h"
#include "services/firebase_manager.h"

using namespace engine;

REGISTER(UIViewManager)

namespace {

void report(View view) {
  FirebaseManager::Instance()->Analytics->SendView(nameOf(GameMaster::Instance()->LoadedScene), nameOf(view));
}

void showPendingNotice() { PopupAlarmManager::Instance()->Show(1, true); }

}  // namespace

void UIViewManager::onCreated() {
  instance = this;
  currentView = ViewList.at(0);
  for (const Ref<UIView>& view : ViewList) {
    viewRootList.push_back(view ? view->object().parent() : nullptr);
    if (view && !view->object().active()) view->object().setParent(InvisibleGroup);
  }
}

bool UIViewManager::IsMain() const { return currentView == ViewList.at(0); }

View UIViewManager::NowView() const {
  return IsMain() || viewDataList.empty() ? View::main : View(viewDataList.back().view);
}

void UIViewManager::MainViewInitAction(const std::string& data) {
  if (IsMain()) currentView->Init(data);
}

// Whether the view can be opened now. Logs an error if the scene lacks it.
bool UIViewManager::mayOpen(View view) const {
  if (IsChangingView_) return false;
  if (std::size_t(view) < ViewList.size() && ViewList[std::size_t(view)]) return true;
  logError("the lobby has no view " + nameOf(view));
  return false;
}

void UIViewManager::PushView(View view, const std::string& data) {
  const bool isOnTop = !viewDataList.empty() && viewDataList.back().view == int(view);
  if (isOnTop || !mayOpen(view)) return;
  start(CoPushView(view, data));
  report(view);
}

void UIViewManager::SaveDataPushView(const std::string& saveData, View view, const std::string& data) {
  if (!mayOpen(view)) return;
  SaveData(saveData);
  start(CoPushView(view, data));
  report(view);
}

void UIViewManager::SaveData(const std::string& data) {
  if (!viewDataList.empty()) viewDataList.back().data = data;
}

// Hides the present view while the next one appears.
Sequence UIViewManager::CoPushView(View view, std::string data) {
  const ViewChange change(*this);
  TopPanel::SetEtcAndBackButtonHide();
  const Ref<UIView> previous = currentView;
  viewDataList.push_back({int(view), data});
  // The backdrop fades in only from the main view. From other views it is visible already.
  const float background = IsMain() ? SubBackgroundView->ShowAnimation() : 0;
  const float hiding = previous->HideAnimation();
  const float wait = std::max({hiding, background, open(viewDataList.back())});
  co_await seconds(wait);
  park(previous);
  showWayBack();
}

void UIViewManager::PopView() {
  if (IsChangingView_ || currentView->IsChangingView() || currentView->DoPopView() || viewDataList.empty()) return;
  start(CoPopView());
}

Sequence UIViewManager::CoPopView() {
  {
    const ViewChange change(*this);
    TopPanel::SetEtcAndBackButtonHide();
    const Ref<UIView> previous = currentView;
    viewDataList.pop_back();
    if (viewDataList.empty()) {
      co_await seconds(backToMain());
    } else {
      co_await leaving(previous);
      co_await seconds(open(viewDataList.back()));
    }
    park(previous);
    showWayBack();
  }
  if (IsMain()) showPendingNotice();
  if (viewDataList.empty()) EventRecord::Instance()->EnableReviewQuestion();
}

void UIViewManager::GoView(View view, const std::string& data) {
  if (!mayOpen(view)) return;
  start(CoGoView(view, data));
  report(view);
  if (view == View::main) showPendingNotice();
}

Sequence UIViewManager::CoGoView(View view, std::string data) {
  const ViewChange change(*this);
  TopPanel::SetEtcAndBackButtonHide();
  const Ref<UIView> previous = currentView;
  const bool fromMain = IsMain();
  viewDataList = {{int(view), data}};
  if (fromMain) {
    previous->Hide();
    const float background = SubBackgroundView->ShowAnimation();
    co_await seconds(std::max(background, open(viewDataList.back())));
  } else {
    co_await leaving(previous);
    co_await seconds(open(viewDataList.back()));
  }
  park(previous);
  // The tutorial's choice of the first hero has no back button.
  if (!fromMain || view != View::tutorialHeroSelect) showWayBack();
}

void UIViewManager::GoMain() {
  if (IsChangingView_ || IsMain()) return;
  start(CoGoMain());
  report(View::main);
  showPendingNotice();
}

Sequence UIViewManager::CoGoMain() {
  const ViewChange change(*this);
  viewDataList.clear();
  const Ref<UIView> previous = currentView;
  TopPanel::SetBackButtonHide();
  co_await seconds(backToMain());
  park(previous);
}

// Hides the view before the next one opens, so that its changes on closing take effect first.
Sequence UIViewManager::leaving(Ref<UIView> view) {
  co_await seconds(view->HideAnimation());
  view->Hide();
}

// Opens a view. The main view has no backdrop, as the scene behind it is visible.
float UIViewManager::open(const ViewData& entry) {
  const float background = View(entry.view) == View::main ? SubBackgroundView->HideAnimation() : 0;
  SetVisibleGroup(entry.view);
  currentView = ViewList[std::size_t(entry.view)];
  return std::max(background, currentView->Open(entry.data));
}

float UIViewManager::backToMain() {
  const float hiding = currentView->HideAnimation(), background = SubBackgroundView->HideAnimation();
  SetVisibleGroup(int(View::main));
  currentView = ViewList.front();
  return std::max({hiding, background, currentView->ShowAnimation()});
}

void UIViewManager::SetVisibleGroup(int view) {
  ViewList.at(std::size_t(view))->object().setParent(viewRootList.at(std::size_t(view)));
}

void UIViewManager::park(const Ref<UIView>& previous) {
  if (previous != currentView) previous->object().setParent(InvisibleGroup);
}

void UIViewManager::showWayBack() const {
  if (NowView() == View::main)
    TopPanel::SetBackButtonHide();
  else
    TopPanel::SetBackButtonShowAnimation();
}
