// The account's page of the options: links a guest's account to Google or Facebook, moves to the game of another
// account, logs out, and resets the account.
#pragma once

#include <string>

#include "core/base/game_object.h"
#include "login/log_in_handler.h"

class AccountPage : public engine::Component {
  COMPONENT(AccountPage, engine::Component)
  using Label = engine::Ref<engine::Text>;

  void clickAccountChnage(int type);  // type: LogInHandler::LOGIN_TYPE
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
  GameObject ChangePaenl;  // links a guest's account
  GameObject LogoutPanel;
  GameObject GooglePlayAchievement;
  GameObject ResetButton;
  // Replaces AccountPanel while the player chooses between the game on this device and that of another account.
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
  // The account that the player may move to.
  struct AccountChangeData {
    LogInHandler::LOGIN_TYPE changeType = LogInHandler::NONE;
    std::string token;
  } changeData;
};
