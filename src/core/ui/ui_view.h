// A screen, or a page within a screen, that fades in and out. The feature is another component of the same object. The
// view calls its `InitAction` when it opens:
//
//   { "name": "question", "active": false, "CanvasGroup": {}, "UIView": { "ViewList": "Pages/*" }, "QuestionView": {},
//     "children": [{ "name": "Pages", "children": [{ "name": "FAQPage", "CanvasGroup": {}, "UIView": {} }, ...] }] }
//
//   void QuestionView::onCreated() {
//     view = object().get<UIView>();
//     view->InitAction = [this](const std::string& data) { ... };   // the screen is active by then
//   }
//   void QuestionView::pushView(SubView page, const std::string& data) { view->PushView(int(page), data); }
//
// The back key returns from a page to the one opened before it, and at last to the previous screen. If a change of
// pages starts during another one, the later one wins.
#pragma once

#include <functional>
#include <string>
#include <vector>

#include "core/base/game_object.h"

class UIView : public engine::Component {
  COMPONENT(UIView, engine::Component)

  // Called when the view opens, with the data that was passed to `Open`, `PushView` or `GoView` ("" by default).
  std::function<void(const std::string& data)> InitAction;

  // Seconds of game time. Delays below 0.01 are ignored.
  float PlayTime = 0.3f;  // duration of fading in
  float HidePlayTime = 0;
  float DelayShowViewTime = 0;
  float DelayShowViewEffectTime = 0;
  float DelayHideViewTime = 0;  // if set, HideAnimation returns this instead of the duration of the fade
  std::vector<engine::Ref<UIView>> ViewEffectList;  // views that are shown and hidden with this one
  std::vector<engine::Ref<UIView>> ViewList;        // the pages
  bool CanPopView = true;                           // whether the back key closes pages
  // Whether page 0 appears when the last opened page is closed; otherwise the whole view is left.
  bool IsDefaultView = true;
  FIELDS(PlayTime, HidePlayTime, DelayShowViewTime, DelayShowViewEffectTime, DelayHideViewTime, ViewEffectList,
         ViewList, CanPopView, IsDefaultView)

  // These return the duration of the animation in seconds.
  float ShowAnimation();
  float HideAnimation();
  float Show();
  float Hide();
  void CoreShowAnimation();
  void CoreShow();
  void Close() { HideAnimation(); }
  void InvokeInvisible();
  // Shows the view and passes the data to InitAction.
  float Open(const std::string& data);
  // Calls InitAction as soon as the view is active.
  void Init(const std::string& data);

  // Open a page; Push... adds it to the opened pages, Go... replaces them. PushViewDirect does it without fading, and
  // the page that it covers reappears later without InitAction. GoViewDirect hides the old page at once; the new one
  // fades in.
  void PushView(int view, const std::string& data = "");
  void PushViewDirect(int view, const std::string& data = "");
  void GoView(int view, const std::string& data = "");
  void GoViewDirect(int view, const std::string& data = "");
  // Closes the page that was opened last. Returns false if the back key should leave the whole view instead.
  bool DoPopView();
  // The sequence behind PushView, for callers that wait for its end.
  engine::Sequence CoPushView(int view, std::string data);

  bool IsChangingView() const { return IsChangingView_; }
  void ClearViewData() { viewDataList.clear(); }
  void SetPlayTime(float seconds) { PlayTime = seconds; }
  void SetDefaultView(bool on) { IsDefaultView = on; }

  OPERATIONS(ShowAnimation, HideAnimation, Show, Hide, Close, InvokeInvisible, PushView, PushViewDirect, GoView,
             GoViewDirect, DoPopView, ClearViewData, SetPlayTime, SetDefaultView)

  // An opened page; in UIViewManager, an opened screen.
  struct ViewData {
    int view;
    std::string data;
    bool IsDirectShow = false;  // whether it reappears at once, without calling InitAction again
  };

 private:
  template <class Views>
  friend class ViewChange;

  engine::Ref<UIView> page(int view) const;
  engine::Ref<UIView> current();
  engine::Sequence turnTo(engine::Ref<UIView> next, std::string data);
  engine::Sequence CoPushViewDirect(int view, std::string data);
  engine::Sequence CoPopView();

  engine::Ref<engine::CanvasGroup> FadeCanvasGroup() const;  // nullptr: the view appears and disappears without fading
  void stopAnimation();
  void showEffects();
  engine::Sequence fade(float to, float seconds);
  engine::Sequence init(std::string data);

  std::vector<ViewData> viewDataList;
  engine::Ref<UIView> currentView;
  engine::SequenceHandle fading, opening;
  bool IsChangingView_ = false;
  int changes = 0;
};

// While it exists, pages or screens count as changing. Its destructor ends this even if the change is cancelled.
template <class Views>
class ViewChange {
 public:
  explicit ViewChange(Views& changing) : views(&changing), number(++changing.changes) { views->IsChangingView_ = true; }
  ~ViewChange() {
    if (views && isLatest()) views->IsChangingView_ = false;
  }
  ViewChange(const ViewChange&) = delete;
  ViewChange& operator=(const ViewChange&) = delete;

  bool isLatest() const { return views->changes == number; }

 private:
  const engine::Ref<Views> views;
  const int number;
};
