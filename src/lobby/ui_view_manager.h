// The lobby's views. One is shown at a time; the main view is always at the bottom of the stack. The back button
// returns through them.
//
//   UIViewManager::Instance()->PushView(View::mod);
//
// Calls that open or close a view are ignored while another change is running.
#pragma once

#include "core/base/game_object.h"
#include "core/ui/ui_view.h"
#include "core/ui/view.h"

class UIViewManager : public engine::Component {
  COMPONENT(UIViewManager, engine::Component)

  // The loaded lobby's manager; nullptr without a lobby.
  static engine::Ref<UIViewManager> Instance() { return instance; }

  bool IsMain() const;
  View NowView() const;
  bool IsChangingView() const { return IsChangingView_; }

  // Opens a view. Its InitAction receives `data`, also when the player returns to the view.
  void PushView(View view, const std::string& data = "");
  // Opens a view. When the player returns to the present one, that receives `saveData`.
  void SaveDataPushView(const std::string& saveData, View view, const std::string& data = "");
  // Replaces the data that the present view receives when the player returns to it, e.g. because its task is done.
  void SaveData(const std::string& data);
  // Replaces all open views by this one.
  void GoView(View view, const std::string& data = "");
  void GoMain();
  // Goes back: first within the present view, then to the one below it.
  void PopView();

  void MainViewInitAction(const std::string& data);
  void ClearViewData() { viewDataList.clear(); }
  void SetVisibleGroup(int view);
  OPERATIONS(PushView, GoView, GoMain, PopView)

  std::vector<engine::Ref<UIView>> ViewList;  // index: View
  engine::Ref<UIView> SubBackgroundView;      // backdrop of all views except the main one
  GameObject InvisibleGroup;                  // parent of the hidden views
  FIELDS(ViewList, SubBackgroundView, InvisibleGroup)

  void onCreated() override;

 private:
  template <class Views>
  friend class ViewChange;
  using ViewData = UIView::ViewData;

  bool mayOpen(View view) const;
  engine::Sequence CoPushView(View view, std::string data);
  engine::Sequence CoPopView();
  engine::Sequence CoGoView(View view, std::string data);
  engine::Sequence CoGoMain();

  engine::Sequence leaving(engine::Ref<UIView> view);
  float open(const ViewData& entry);
  float backToMain();
  void park(const engine::Ref<UIView>& previous);
  void showWayBack() const;

  static inline engine::Ref<UIViewManager> instance;
  std::vector<ViewData> viewDataList;  // stack of open views above the main one
  engine::Ref<UIView> currentView;
  std::vector<GameObject> viewRootList;  // parent of each view while it is shown; index: View
  bool IsChangingView_ = false;
  int changes = 0;
};
