// A screen, or a page within one, that fades in and out. The feature is a component beside it, and hears from it when
// the screen opens, and with what:
//
//   { "name": "Mailbox", "active": false, "CanvasGroup": {}, "UIView": { "ViewList": "Pages/*" }, "MessageView": {},
//     "children": [ { "name": "Pages", "children": [ { "name": "List", "CanvasGroup": {}, "UIView": {} }, ... ] } ] }
//
//   void MessageView::onCreated() {
//     view = object().get<UIView>();
//     view->InitAction = [this](const std::string& data) { ... };   // the screen is active by then
//   }
//   void MessageView::OnClickMail(int id) { view->PushView(1, std::to_string(id)); }   // the second page
//
// The player's step back leaves a page for the one below it, and the last one for the screen below. Of two changes that
// overlap, the later one holds.
#pragma once

#include <functional>
#include <string>
#include <vector>

#include "core/base/game_object.h"

class UIView : public engine::Component {
  COMPONENT(UIView, engine::Component)

  // Gets the text that the view is opened with; it is empty when there is none.
  std::function<void(const std::string& data)> InitAction;

  // Seconds of game time. Delays count from about a hundredth on.
  float PlayTime = 0.3f;  // of fading in
  float HidePlayTime = 0;
  float DelayShowViewTime = 0;
  float DelayShowViewEffectTime = 0;
  float DelayHideViewTime = 0;                      // what a hide is said to take, when not its fade
  std::vector<engine::Ref<UIView>> ViewEffectList;  // come and go with this one
  std::vector<engine::Ref<UIView>> ViewList;        // the pages
  bool CanPopView = true;                           // whether the step back closes pages
  bool IsDefaultView = true;                        // whether page 0 is there when all others are closed
  FIELDS(PlayTime, HidePlayTime, DelayShowViewTime, DelayShowViewEffectTime, DelayHideViewTime, ViewEffectList,
         ViewList, CanPopView, IsDefaultView)

  // These give the seconds until it is done.
  float ShowAnimation();
  float HideAnimation();
  float Show();
  float Hide();
  void CoreShowAnimation();
  void CoreShow();
  void Close() { HideAnimation(); }
  void InvokeInvisible();
  // Shows it and hands over the data.
  float Open(const std::string& data);
  // Runs the init action, as soon as the view is active.
  void Init(const std::string& data);

  // Pages. The direct ways take no time, and a page that one of them covered comes back as it was.
  void PushView(int view, const std::string& data = "");
  void PushViewDirect(int view, const std::string& data = "");
  void GoView(int view, const std::string& data = "");
  void GoViewDirect(int view, const std::string& data = "");
  // A step back within the view. False when there is none to take, and the whole view is to be left.
  bool DoPopView();
  // What PushView runs, for those who wait for its end.
  engine::Sequence CoPushView(int view, std::string data);

  bool IsChangingView() const { return IsChangingView_; }
  void ClearViewData() { viewDataList.clear(); }
  void SetPlayTime(float seconds) { PlayTime = seconds; }
  void SetDefaultView(bool on) { IsDefaultView = on; }

  OPERATIONS(ShowAnimation, HideAnimation, Show, Hide, Close, InvokeInvisible, PushView, PushViewDirect, GoView,
             GoViewDirect, DoPopView, ClearViewData, SetPlayTime, SetDefaultView)

  // One page that was opened.
  struct ViewData {
    int view;
    std::string data;
    bool IsDirectShow = false;  // comes back at once, without being opened anew
  };

 private:
  template <class Views>
  friend class ViewChange;

  engine::Ref<UIView> page(int view) const;
  engine::Ref<UIView> current();
  engine::Sequence turnTo(engine::Ref<UIView> next, std::string data);
  engine::Sequence CoPushViewDirect(int view, std::string data);
  engine::Sequence CoPopView();

  engine::Ref<engine::CanvasGroup> FadeCanvasGroup() const;  // without one it comes and goes at once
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

// Marks that pages or screens are changing, from its making to its end, also when the change is broken off.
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
