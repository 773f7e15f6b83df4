#include "core/ui/ui_view.h"

#include "core/base/always_active.h"
#include "core/ui/fade.h"
#include "engine/scene/scene_object.h"
#include "engine/ui/canvas.h"

using namespace engine;

REGISTER(UIView)

namespace {

constexpr float leastDelay = 0.01f;  // seconds; shorter delays are ignored

}  // namespace

Ref<CanvasGroup> UIView::FadeCanvasGroup() const { return object().get<CanvasGroup>(); }

float UIView::ShowAnimation() {
  stopAnimation();
  if (DelayShowViewTime > leastDelay) {
    after(DelayShowViewTime, &UIView::CoreShowAnimation);
    return PlayTime + DelayShowViewTime;
  }
  CoreShowAnimation();
  return PlayTime;
}

void UIView::CoreShowAnimation() {
  const Ref<CanvasGroup> group = FadeCanvasGroup();
  if (group) group->alpha = 0, group->touch = true;
  object().setActive(true);
  if (!object().activeInTree()) return;
  if (!ViewList.empty()) current()->ShowAnimation();
  if (DelayShowViewEffectTime < leastDelay)
    showEffects();
  else
    after(DelayShowViewEffectTime, &UIView::showEffects);
  if (group) fading = AlwaysActive::Run(fade(1, PlayTime));
}

void UIView::showEffects() {
  for (const Ref<UIView>& effect : ViewEffectList) effect->ShowAnimation();
}

float UIView::HideAnimation() {
  stopAnimation();
  if (!ViewList.empty()) current()->HideAnimation();
  for (const Ref<UIView>& effect : ViewEffectList) effect->HideAnimation();
  if (!object().activeInTree()) return 0;
  const Ref<CanvasGroup> group = FadeCanvasGroup();
  if (!group) {
    object().setActive(false);
    return 0;
  }
  group->touch = false;
  fading = AlwaysActive::Run(fade(0, HidePlayTime));
  return DelayHideViewTime > leastDelay ? DelayHideViewTime : HidePlayTime;
}

// Fades from the present alpha. Hides the view at 0.
Sequence UIView::fade(float to, float seconds) {
  co_await fadeTo(FadeCanvasGroup(), to, seconds);
  if (to == 0) object().setActive(false);
}

float UIView::Show() {
  CoreShow();
  return 0;
}

void UIView::CoreShow() {
  stopAnimation();
  object().setActive(true);
  if (!ViewList.empty()) current()->CoreShow();
  for (const Ref<UIView>& effect : ViewEffectList) effect->CoreShow();
  if (const Ref<CanvasGroup> group = FadeCanvasGroup()) group->alpha = 1, group->touch = true;
}

float UIView::Hide() {
  stopAnimation();
  for (const Ref<UIView>& effect : ViewEffectList) effect->Hide();
  if (const Ref<CanvasGroup> group = FadeCanvasGroup()) group->alpha = 0;
  InvokeInvisible();
  return 0;
}

void UIView::InvokeInvisible() { object().setActive(false); }

// Cancels all pending steps of an earlier show or hide, which would disturb the next one.
void UIView::stopAnimation() {
  fading.stop();
  opening.stop();
  cancel(&UIView::CoreShowAnimation);
  cancel(&UIView::showEffects);
}

float UIView::Open(const std::string& data) {
  const float duration = ShowAnimation();
  Init(data);
  return duration;
}

void UIView::Init(const std::string& data) { opening = AlwaysActive::Run(init(data)); }

// Waits until the view is active: only then has the feature's `onCreated` set InitAction, which may start sequences on
// the view.
Sequence UIView::init(std::string data) {
  co_await until([this] { return object().activeInTree(); });
  if (InitAction) InitAction(data);
}

// ---- Pages

Ref<UIView> UIView::page(int view) const { return *ViewList.at(std::size_t(view)); }

Ref<UIView> UIView::current() {
  if (!currentView) currentView = page(0);
  return currentView;
}

void UIView::PushView(int view, const std::string& data) { AlwaysActive::Run(CoPushView(view, data)); }

Sequence UIView::CoPushView(int view, std::string data) {
  const Ref<UIView> next = page(view);
  if (!viewDataList.empty()) viewDataList.back().IsDirectShow = false;
  viewDataList.push_back({view, data});
  co_await turnTo(next, data);
}

void UIView::GoView(int view, const std::string& data) {
  if (ViewList.empty()) return;
  const Ref<UIView> next = page(view);
  viewDataList = {{view, data}};
  AlwaysActive::Run(turnTo(next, data));
}

// Hides the present page first, then opens the next one.
Sequence UIView::turnTo(Ref<UIView> next, std::string data) {
  const ViewChange change(*this);
  if (current() != next) co_await seconds(current()->HideAnimation());
  if (!change.isLatest()) co_return;
  currentView = next;
  co_await seconds(next->Open(data));
}

void UIView::PushViewDirect(int view, const std::string& data) { AlwaysActive::Run(CoPushViewDirect(view, data)); }

Sequence UIView::CoPushViewDirect(int view, std::string data) {
  const Ref<UIView> next = page(view);
  const ViewChange change(*this);
  if (!viewDataList.empty()) viewDataList.back().IsDirectShow = true;
  viewDataList.push_back({view, data});
  if (current() != next) current()->Hide();
  currentView = next;
  next->CoreShow();
  next->Init(data);
  co_await nextFrame();
}

void UIView::GoViewDirect(int view, const std::string& data) {
  if (ViewList.empty()) return;
  const Ref<UIView> next = page(view);
  const ViewChange change(*this);
  viewDataList = {{view, data}};
  if (current() != next) current()->Hide();
  currentView = next;
  next->Open(data);
}

bool UIView::DoPopView() {
  if (!CanPopView || (!IsDefaultView && viewDataList.size() < 2)) {
    viewDataList.clear();
    return false;
  }
  if (viewDataList.empty()) return false;
  AlwaysActive::Run(CoPopView());
  return true;
}

Sequence UIView::CoPopView() {
  const ViewChange change(*this);
  viewDataList.pop_back();
  co_await seconds(current()->HideAnimation());
  if (!change.isLatest()) co_return;
  if (viewDataList.empty()) {
    currentView = page(0);
    co_await seconds(currentView->ShowAnimation());
    co_return;
  }
  const ViewData below = viewDataList.back();
  currentView = page(below.view);
  co_await seconds(below.IsDirectShow ? currentView->Show() : currentView->Open(below.data));
}
