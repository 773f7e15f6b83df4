// The bar at the top of the lobby: the player's name and possessions, a few buttons on the main view, and the back
// button on all others. It also detects the end of the server's day, and opens the windows that wait when the lobby
// opens.
#pragma once

#include <functional>

#include "core/base/game_object.h"

class UIView;
class UserData;

class TopPanel : public engine::Component {
  COMPONENT(TopPanel, engine::Component)

  // The loaded lobby's bar, even while hidden. Without a lobby it is nullptr, and the static functions that change the
  // bar do nothing.
  static inline engine::Ref<TopPanel> Instance;
  // Set when the server has sent a day while no tutorial is active. When the lobby has loaded, it then shows the
  // attendance, unless that was shown already.
  static inline bool execNotice = false;

  static void SetBackButtonShowAnimation();
  static void SetBackButtonHide();
  static void SetBackButtonHideVR() { SetBackButtonHide(); }
  static void SetEtcAndBackButtonHide();
  // Replaces the back button's next action; an empty function restores the usual one.
  static void SetBackActionForOnce(std::function<void()> action);
  static void SetEnable(bool isEnable);
  static void SetGoodsButtonsShow() { showGoods(true); }
  static void SetGoodsButtonsHide() { showGoods(false); }

  // Whether the player's day isn't over; call this before anything that depends on it. If the day is over, returns to
  // the main view and asks the server for the new one.
  bool CheckStandardTime(bool notice);
  // Asks the server for the new day; works without a bar, too. `then` isn't called if the request fails.
  static void fetchDay(const std::function<void()>& then = {});
  // Runs `way` at once, or first fetches the new day if the old one is over. For views that show or count the day's
  // battles.
  static void withCurrentDay(const std::function<void()>& way);
  void CheckNotice();                      // called when the lobby has loaded
  bool isAboutToOpenDailyWindows() const;  // whether the windows of a new day are about to open
  void showStamp();  // shows the attendance, the last of these windows, as soon as the main view is free
  void ShowStampEffect();

  void OnClickBackButton();
  void OnClickSmartGoggles();  // opens the player's record card
  void OnClickRelayStationButton();
  void OnClickChatting();
  void OnClickStampButton();
  void OnClickSetupButton();
  OPERATIONS(OnClickBackButton, OnClickSmartGoggles, OnClickRelayStationButton, OnClickChatting, OnClickStampButton,
             OnClickSetupButton)

  engine::Ref<engine::Text> Sync, Name, Gold, Chip, Ball, BallSuper;
  engine::Ref<UIView> EtcButtons;
  GameObject NamePanel, GoodsPanel, BackButton, Mask, StampEffect;
  engine::Ref<engine::Animator> BackButtonAnimator;
  FIELDS(Sync, Name, Gold, Chip, Ball, BallSuper, EtcButtons, NamePanel, GoodsPanel, BackButton, Mask, StampEffect,
         BackButtonAnimator)

  void onCreated() override;
  void onEnabled() override;

 private:
  static void showGoods(bool shown);
  void hideStepBack();
  void OnUpdateDataEvent(UserData& userData);
  void stampEffectOff();

  std::function<void()> backActionForOnce;
};
