// The lobby's screens: one shows at a time, above the main one, which is under all others. The player steps back
// through them.
//   UIViewManager::Instance()->PushView(View::mod);
// A request that comes while screens change is dropped.
#pragma once

#include "core/base/game_object.h"
#include "core/ui/ui_view.h"
#include "core/ui/view.h"

class UIViewManager : public engine::Component {
  COMPONENT(UIViewManager, engine::Component)

  // Of the loaded lobby; none outside of it.
  static engine::Ref<UIViewManager> Instance() { return instance; }

  bool IsMain() const;
  View NowView() const;
  bool IsChangingView() const { return IsChangingView_; }

  // `data` goes to the init action of the view, also when the player comes back to it.
  void PushView(View view, const std::string& data = "");
  // Opens the next one, and keeps `saveData` for coming back to the present one.
  void SaveDataPushView(const std::string& saveData, View view, const std::string& data = "");
  // For coming back to the present one: what it was opened for may be done.
  void SaveData(const std::string& data);
  // In place of all that are open.
  void GoView(View view, const std::string& data = "");
  void GoMain();
  // The step back: first within the present view, then to the one below.
  void PopView();

  void MainViewInitAction(const std::string& data);
  void ClearViewData() { viewDataList.clear(); }
  void SetVisibleGroup(int view);
  OPERATIONS(PushView, GoView, GoMain, PopView)

  std::vector<engine::Ref<UIView>> ViewList;  // by View
  engine::Ref<UIView> SubBackgroundView;      // behind every view but the main one
  GameObject InvisibleGroup;                  // holds those that are hidden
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
  std::vector<ViewData> viewDataList;  // those above the main view
  engine::Ref<UIView> currentView;
  std::vector<GameObject> viewRootList;  // where each view belongs while it shows
  bool IsChangingView_ = false;
  int changes = 0;
};
