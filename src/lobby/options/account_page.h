// The player's account: linking a guest's to another one, moving to the game that this one has, leaving it, and
// beginning anew.
#pragma once

#include <string>

#include "core/base/game_object.h"
#include "login/log_in_handler.h"

class AccountPage : public engine::Component {
  COMPONENT(AccountPage, engine::Component)
  using Label = engine::Ref<engine::Text>;

  void clickAccountChnage(int type);  // a LogInHandler::LOGIN_TYPE
  void OnClickChangeAccountOk();
  void OnClickChangeAccountCancel();
  void clickLogout();
  void clickReset();
  void clickTerms();
  void clickQuestion();
  void clickShowAchievement();
  OPERATIONS(clickAccountChnage, OnClickChangeAccountOk, OnClickChangeAccountCancel, clickLogout, clickReset,
             clickTerms, clickQuestion, clickShowAchievement)

  GameObject AccountPanel;
  Label Account;
  GameObject accountImageNone, accountImageGuest, accountImageGoogle, accountImageFacebook;
  GameObject ChangePaenl;  // guests link their account here
  GameObject LogoutPanel;
  GameObject GooglePlayAchievement;
  GameObject ResetButton;
  // Takes the account's place while the player decides between the game on this device and the one of an account.
  GameObject MoveAccountPanel;
  Label MoveLastLogin, MoveNickname, MoveSync, MovePurchase;
  Label NowLastLogin, NowNickname, NowSync, NowPurchase;
  FIELDS(AccountPanel, Account, accountImageNone, accountImageGuest, accountImageGoogle, accountImageFacebook,
         ChangePaenl, LogoutPanel, GooglePlayAchievement, ResetButton, MoveAccountPanel, MoveLastLogin, MoveNickname,
         MoveSync, MovePurchase, NowLastLogin, NowNickname, NowSync, NowPurchase)

  void onStarted() override;
  void onDisabled() override;

 private:
  void moveAccountGoogle(const std::string& data, const std::string& token);
  void moveAccountFacebook(const std::string& data, const std::string& token);
  void moveAccount(LogInHandler::LOGIN_TYPE type, const std::string& data, const std::string& token);
  void showMove(bool on);
  void reset(const std::string& typed) const;

  LogInHandler::LOGIN_TYPE loginType = LogInHandler::NONE;
  // The account whose game the player may move to.
  struct AccountChangeData {
    LogInHandler::LOGIN_TYPE changeType = LogInHandler::NONE;
    std::string token;
  } changeData;
};
