// The login screen, shown in the start scene once the content is up to date. It loads texts and tables, exchanges a key
// with the server, determines or asks for the player's account, and opens the lobby after the login's reply has set the
// player's data.
#pragma once

#include <memory>
#include <string>

#include "core/base/game_object.h"

class GameStartManager;
class ILoginHandler;
struct CheckAccount;

class LogInHandler : public engine::Component {
  COMPONENT(LogInHandler, engine::Component)

  enum LOGIN_TYPE { NONE = 0, GOOGLE = 1, FACEBOOK = 2, GUEST = 3 };
  static inline std::string otp;  // one-time password of the last login; survives a soft restart. Never log or save it

  // The steps, of which one is shown at a time.
  GameObject FirstUserCheck;  // on the first run, the player agrees to the terms
  GameObject JoinSelect;      // choice of the kind of account
  GameObject SelectServerUI;  // waits for a touch; if nullptr, the login starts at once
  GameObject CreateIdSet;     // asks for a nickname
  GameObject DeveloperSet;    // replaces all other steps, if the deployment allows it

  engine::Ref<engine::Toggle> ToggleUse, ToggleInfo;
  engine::Ref<engine::Button> Agree;
  GameObject TermsOfUse, InfoAgree, NotAgreePopup;
  engine::Ref<engine::TextInput> inputCreateId;
  engine::Ref<engine::Button> CreateIdBtn;
  GameObject CreateError;
  engine::Ref<engine::TextInput> input;  // nickname for a developer's login
  engine::Ref<engine::Button> loginBtn;
  engine::Ref<engine::Text> LoginingText;
  GameObject netErrorPopUp;                        // shown if texts or tables are missing
  engine::Ref<GameStartManager> gameStartManager;  // nullptr outside the start scene
  FIELDS(FirstUserCheck, JoinSelect, SelectServerUI, CreateIdSet, DeveloperSet, ToggleUse, ToggleInfo, Agree,
         TermsOfUse, InfoAgree, NotAgreePopup, inputCreateId, CreateIdBtn, CreateError, input, loginBtn, LoginingText,
         netErrorPopUp, gameStartManager)

  void ClickTermsOfUse() { openSoon(TermsOfUse); }
  void ClickInfoAgree() { openSoon(InfoAgree); }
  void ClickNoAgreePopup() { openSoon(NotAgreePopup); }
  void AgreeToNext();
  void ClickGoogle() { choose(&LogInHandler::ConnectGoogle); }
  void ClickFaceBook() { choose(&LogInHandler::ConnectFacebook); }
  void ClickGuest() { choose(&LogInHandler::ConnectGuest); }
  void GotoJoinSelect();
  void HideSelectServerUI();  // called when the screen is touched
  void DoCreateID();
  void TryLogin();
  void GameEnd();
  void Restart();
  OPERATIONS(ClickTermsOfUse, ClickInfoAgree, ClickNoAgreePopup, AgreeToNext, ClickGoogle, ClickFaceBook, ClickGuest,
             GotoJoinSelect, HideSelectServerUI, DoCreateID, TryLogin, GameEnd, Restart)

  bool CheckIsFirst() const { return login_type == NONE; }

  void onEnabled() override;
  void onFrame() override;

 private:
  void LoadPastId();
  void findWayIn();
  void DoLoginNoOtp();

  void choose(void (LogInHandler::*connect)());
  void ConnectGoogle();
  void ConnectFacebook() { connectWith(FACEBOOK); }
  void ConnectGuest();
  void connectWith(LOGIN_TYPE type);
  void askGuest(const CheckAccount& reply);
  void askNickname();

  void showTouchPanel();
  void LoginConnect();
  void SetCreateIdState(const std::string& code);
  void LogInit();
  engine::Sequence WaitforSocketOpen();

  void show(const GameObject& step);
  void tell(const char* key);
  void openSoon(const GameObject& panel);
  void disableForAWhile(const engine::Ref<engine::Button>& button);
  void PopUpBtn();
  static void PlayTouchSound();
  static void PlayButtonSound();

  LOGIN_TYPE login_type = NONE;
  std::shared_ptr<ILoginHandler> loginHandler;  // for the last login or registration; nullptr before the first
  bool IsAskLoginUI = false;                    // the player has chosen Google or Facebook on this screen
  bool IsConnectClick = false;                  // a chosen kind of account is being connected
  bool IsLoginConnect = false;                  // a touch has started the login
};
