// The bar at the lobby's upper edge: who the player is and what he owns, a few buttons on the main view, and the way
// back on all others. It also notices when the server's day is over, and brings up what waits when the lobby opens.
#pragma once

#include <functional>

#include "core/base/game_object.h"

class UIView;
class UserData;

class TopPanel : public engine::Component {
  COMPONENT(TopPanel, engine::Component)

  // Of the loaded lobby, also while the bar is hidden; without one the static operations do nothing.
  static inline engine::Ref<TopPanel> Instance;
  // A new day has begun, and the next lobby that loads shows its attendance.
  static inline bool execNotice = false;

  static void SetBackButtonShowAnimation();
  static void SetBackButtonHide();
  static void SetBackButtonHideVR() { SetBackButtonHide(); }
  static void SetEtcAndBackButtonHide();
  // What the next step back does instead; none takes that back.
  static void SetBackActionForOnce(std::function<void()> action);
  static void SetEnable(bool isEnable);
  static void SetGoodsButtonsShow() { showGoods(true); }
  static void SetGoodsButtonsHide() { showGoods(false); }

  // Ask before anything that depends on the day. False when it is over: then the player is back on the main view, and
  // the server is asked for the new one.
  bool CheckStandardTime(bool notice);
  // Also by a server whose clock is a little behind.
  static bool isDayOver();
  // Asks the server for the new day, also where there is no bar. `then` isn't called when it refuses.
  static void fetchDay(const std::function<void()>& then = {});
  // Goes that way at once, or when a new day has been fetched: for what shows or counts the day's battles.
  static void onItsDay(const std::function<void()>& way);
  void CheckNotice();           // once the lobby has loaded
  bool isAboutToGreet() const;  // with the windows of a new day
  void showStamp();             // the last of them: at home, wherever the player went from the one before
  void ShowStampEffect();

  void OnClickBackButton();
  void OnClickSmartGoggles();  // the player's record card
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
  void greet();

  std::function<void()> backActionForOnce;
};
