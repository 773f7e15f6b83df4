// The login screen, to which the start scene hands over. It loads texts and tables, agrees on a key with the server,
// finds out or asks who plays, and opens the lobby once the login's reply has filled the player's data.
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
  static inline std::string otp;  // of the last login; it outlives the soft restart. For no log and no file

  // The steps, of which one shows at a time.
  GameObject FirstUserCheck;  // a newcomer agrees to the terms
  GameObject JoinSelect;      // which kind of account
  GameObject WayBack;         // from there to the guest of this device, who was about to play
  GameObject SelectServerUI;  // waits for a touch; without it the login begins at once
  GameObject CreateIdSet;     // asks for a nickname
  GameObject DeveloperSet;    // in place of all the others, where the deployment allows it

  engine::Ref<engine::Toggle> ToggleUse, ToggleInfo;
  engine::Ref<engine::Button> Agree;
  GameObject TermsOfUse, InfoAgree, NotAgreePopup;
  engine::Ref<engine::TextInput> inputCreateId;
  engine::Ref<engine::Button> CreateIdBtn;
  GameObject CreateError;
  engine::Ref<engine::TextInput> input;  // whom a developer logs in as
  engine::Ref<engine::Button> loginBtn;
  engine::Ref<engine::Text> LoginingText;
  GameObject netErrorPopUp;  // texts or tables are missing
  engine::Ref<GameStartManager> gameStartManager;
  FIELDS(FirstUserCheck, JoinSelect, WayBack, SelectServerUI, CreateIdSet, DeveloperSet, ToggleUse, ToggleInfo, Agree,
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
  void ClickWayBack();
  void HideSelectServerUI();  // the touch
  void DoCreateID();
  void TryLogin();
  void GameEnd();
  void Restart();
  OPERATIONS(ClickTermsOfUse, ClickInfoAgree, ClickNoAgreePopup, AgreeToNext, ClickGoogle, ClickFaceBook, ClickGuest,
             GotoJoinSelect, ClickWayBack, HideSelectServerUI, DoCreateID, TryLogin, GameEnd, Restart)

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
  void rest(const engine::Ref<engine::Button>& button);
  void PopUpBtn();
  static void PlayTouchSound();
  static void PlayButtonSound();

  LOGIN_TYPE login_type = NONE;
  std::shared_ptr<ILoginHandler> loginHandler;  // none until a kind of account is chosen
  bool IsAskLoginUI = false;                    // it was chosen on this screen
  bool IsConnectClick = false;                  // a choice is under way
  bool IsLoginConnect = false;                  // a touch has begun the login
};
