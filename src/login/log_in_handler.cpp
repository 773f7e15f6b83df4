/*
 * Leads the player from the start of the screen to the lobby. onEnabled loads the tables, recalls
 * the last kind of account and requests a key; findWayIn then picks the first step from the saved
 * data. The steps end in LoginConnect, whose handler reports a refusal to SetCreateIdState, while
 * TestLogin's callback leads to LogInit, which opens the lobby. login_type and loginHandler carry
 * the choice between the steps, and the flags keep repeated touches from starting a second login.
 */
#include "login/log_in_handler.h"

#include "app/game_end.h"
#include "app/game_master.h"
#include "app/start/game_start_manager.h"
#include "core/base/deployment.h"
#include "core/base/setting_manager.h"
#include "core/sound/sound_manager.h"
#include "core/ui/popup_message.h"
#include "core/ui/ui_define.h"
#include "data/player/ui_data_manager.h"
#include "engine/app/app.h"
#include "engine/base/utf16.h"
#include "engine/device/device.h"
#include "engine/device/services.h"
#include "engine/scene/clock.h"
#include "engine/scene/world.h"
#include "engine/ui/button.h"
#include "engine/ui/text.h"
#include "engine/ui/text_input.h"
#include "engine/ui/toggle.h"
#include "login/login_handlers.h"
#include "login/sign_in_requests.h"
#include "login/test_login.h"
#include "net/credentials.h"
#include "net/req_key.h"
#include "rules/errors.h"
#include "rules/names.h"
#include "rules/text_lengths.h"
#include "services/firebase_manager.h"
#include "services/google_play_manager.h"

using namespace engine;

REGISTER(LogInHandler)

namespace {

// All times are in seconds.
constexpr float pressTime = 0.5f;  // delay of a button's action, so that its sound and animation are noticed
constexpr float restTime = 5;      // how long a button is disabled after sending a request
constexpr double replyTime = 5;    // longest wait for the login's other requests before the lobby opens

constexpr const char* developerVersion = "99.99.99";

SettingManager::SettingData& settings() { return SettingManager::Instance()->settingData; }

// Checks only the basic rules; the server checks the others.
bool isNickname(const std::string& name) { return names::isReadable(toUtf16(name)) && name.find(' ') == name.npos; }

void ask(const char* key, std::function<void()> yes, std::function<void()> no) {
  PopupMessage::QUESTION({}, "", Lang::MSG(key), "", true, std::move(yes), std::move(no));
}

// Whether a request with a nickname, or the login after it, is still pending.
bool isRegistering() {
  return HttpAgent::awaited<GuestRegister>() || HttpAgent::awaited<GoogleRegister>() ||
         HttpAgent::awaited<FacebookRegister>() || HttpAgent::awaited<TestLogin>();
}

}  // namespace

// ---- Start

void LogInHandler::onEnabled() {
  // These callbacks belong to the type TestLogin and not to one request, so they are set before
  // any login can be sent.
  TestLogin::succeedCallback = whileAlive(&LogInHandler::LogInit);
  TestLogin::failCallback = whileAlive(&LogInHandler::DoLoginNoOtp);
  if (!gameStartManager) FirebaseManager::Instance()->Initialize();  // otherwise the start scene has done it
  UIDefine::SET_SERVER_URL("ZQ1");
  device().keepAwake();
  for (const Ref<TextInput>& name : {inputCreateId, input}) name->setLimit(text_length::longestName);

  UIDataManager::Instance()->Init();
  // Without the tables nothing below may run, so both cases return before the key is requested.
  if (!UIDataManager::Instance()->CheckInitSuccess()) {
    if (gameStartManager && GameStartManager::isThirdPartyServer()) return gameStartManager->showUnusableContent();
    return netErrorPopUp->setActive(true);
  }
  // Must come before findWayIn, which takes a login_type of NONE as a player without an account.
  LoadPastId();
  // Returns before the key request, as TryLogin makes its own with the developer's version.
  if (deployment().developerLogin) return show(DeveloperSet);
  const std::string version = gameStartManager ? gameStartManager->patchVersion.asset_version : "";
  ReqKey::Request(version, [goOn = whileAlive(&LogInHandler::findWayIn)](const ReqKey& reply) {
    if (reply.IsSucceed()) goOn();
  });
}

void LogInHandler::LoadPastId() {
  input->setText(settings().id);
  // The last match wins: a player with a guest id and a Facebook id gets FACEBOOK.
  if (!Credentials().guestId().empty()) login_type = GUEST;
  if (!settings().googleId.empty()) login_type = GOOGLE;
  if (!settings().facebookId.empty()) login_type = FACEBOOK;
}

// Goes from the least known player to the best known: no saved settings leads to the terms, no
// account to the choice of one, and no one-time password to the ordinary login. Only a player who
// has all three is logged in without a touch.
void LogInHandler::findWayIn() {
  if (!SettingManager::Instance()->IsSettingData) return show(FirstUserCheck);
  if (CheckIsFirst()) return show(JoinSelect);
  if (otp.empty()) return DoLoginNoOtp();
  tell("PATCH_LOGIN_INFO");
  Login::Request(otp);
}

void LogInHandler::DoLoginNoOtp() {
  // A refused password must not be tried again, so it is dropped before the ordinary login.
  otp.clear();
  showTouchPanel();
}

// ---- Agreement

void LogInHandler::onFrame() {
  if (FirstUserCheck->active()) Agree->setInteractable(ToggleUse->isOn() && ToggleInfo->isOn());
  // Hides the error as soon as the typed name is acceptable, without waiting for another press.
  if (CreateError->active() && isNickname(inputCreateId->text())) CreateError->setActive(false);
}

void LogInHandler::AgreeToNext() {
  PlayButtonSound();
  // onFrame would enable the button again while both toggles are on, but it stops doing so once
  // show has hidden FirstUserCheck.
  Agree->setInteractable(false);
  show(JoinSelect);
}

void LogInHandler::GameEnd() { quit(); }
// The leading :: is needed because GameEnd alone would mean this class's method.
void LogInHandler::Restart() { ::GameEnd::DestorySingletonAndGameStart(); }

// ---- Kind of account

void LogInHandler::choose(void (LogInHandler::*connect)()) {
  PlayTouchSound();
  // A second tap during the delay still plays the sound but finds the flag set and connects
  // nothing. The flag stays set until GotoJoinSelect clears it.
  if (!std::exchange(IsConnectClick, true)) after(pressTime, connect);
}

void LogInHandler::ConnectGoogle() {
  if (services().games->isInstalled()) return connectWith(GOOGLE);
  ask("NOT_INSTALLATION_GOOGLE_PLAY", std::bind(whileAlive(&LogInHandler::connectWith), GOOGLE),
      whileAlive(&LogInHandler::GotoJoinSelect));
}

void LogInHandler::connectWith(LOGIN_TYPE type) {
  login_type = type;
  // Makes the Google handler log in with its screen allowed. Without this flag, as after a normal
  // start, it tries a silent login.
  IsAskLoginUI = true;
  showTouchPanel();
}

void LogInHandler::ConnectGuest() {
  // Hides all steps, so that no other account can be chosen while the server looks for a guest's
  // game.
  show({});
  CheckAccount::Request(whileAlive(&LogInHandler::askGuest));
}

// Warns the player that a guest's game can't be recovered on another device.
void LogInHandler::askGuest(const CheckAccount& reply) {
  if (reply.IsSucceed()) {
    // The server knows a guest's game, so its id is stored now and the login after the touch can
    // use it.
    login_type = GUEST;
    Credentials().setGuestId(reply.id);
    SettingManager::Instance()->SaveSetting();
    if (gameStartManager) gameStartManager->showGusetMsg();
    ask("GuestLoginPopup", whileAlive(&LogInHandler::showTouchPanel), whileAlive(&LogInHandler::GotoJoinSelect));
  } else if (reply.E == codeOf(Error::NotFound)) {
    // There is no game yet, so LoginConnect is skipped. The handler is created here because
    // DoCreateID registers the nickname through it.
    loginHandler = ILoginHandler::For(GUEST);
    ask("GuestLoginPopup", whileAlive(&LogInHandler::askNickname), whileAlive(&LogInHandler::GotoJoinSelect));
  }
}

// Also cancels a pending login, which would otherwise open the lobby later.
void LogInHandler::GotoJoinSelect() {
  HttpAgent::DROP_ALL();
  otp.clear();
  if (loginHandler) loginHandler->logout();
  login_type = NONE;
  // Without this reset, choose and HideSelectServerUI would ignore the next touch.
  IsConnectClick = IsLoginConnect = false;
  if (gameStartManager) gameStartManager->GuestLoginText->setActive(false);
  show(JoinSelect);
}

// ---- Sign-in

void LogInHandler::showTouchPanel() {
  show(SelectServerUI);
  // Without a touch panel the login starts at once, and LoginConnect shows its own text.
  if (!SelectServerUI) return LoginConnect();
  tell("PATCH_TOUCH_SCREEN");
  // Lets the next touch start a login, also after an earlier one was refused.
  IsLoginConnect = false;
}

void LogInHandler::HideSelectServerUI() {
  if (!std::exchange(IsLoginConnect, true)) LoginConnect();
}

void LogInHandler::LoginConnect() {
  tell("PATCH_LOGIN_INFO");
  // Kept after the login, since a refusal for a missing account leads to DoCreateID, which needs
  // the same handler.
  loginHandler = ILoginHandler::For(login_type);
  loginHandler->login("", whileAlive(&LogInHandler::SetCreateIdState), IsAskLoginUI);
}

// Called with an error code if the server has refused the login.
void LogInHandler::SetCreateIdState(const std::string& code) {
  const auto isOneOf = [&code](std::initializer_list<Error> errors) {
    return std::ranges::any_of(errors, [&code](Error error) { return code == codeOf(error); });
  };
  // The code "0" goes straight back to the touch panel; a code not listed here does so after a
  // warning. Only a missing account leads to the nickname.
  if (code == "0")
    showTouchPanel();
  else if (isOneOf({Error::NoAccountYet, Error::NotFound}))
    askNickname();
  else if (isOneOf({Error::SignInFailed}))
    WarnOfFailedSignIn();
  else
    PopupMessage::MSG_WARNING({}, Lang::ERROR_MSG(code), true, whileAlive(&LogInHandler::showTouchPanel));
}

void LogInHandler::askNickname() {
  show(CreateIdSet);
  CreateError->setActive(false);
  inputCreateId->focus();
}

// The Enter key calls this even while the button is disabled.
void LogInHandler::DoCreateID() {
  // The button is enabled again after restTime even if the server hasn't replied, so this check
  // also stops a second registration by button.
  if (isRegistering()) return;
  PlayButtonSound();
  const std::string& nickname = inputCreateId->text();
  CreateError->setActive(!isNickname(nickname));
  if (!isNickname(nickname)) return inputCreateId->focus();
  loginHandler->Register(nickname);
  disableForAWhile(CreateIdBtn);
}

void LogInHandler::TryLogin() {
  disableForAWhile(loginBtn);
  // The key must be exchanged before the login, so the login is sent from the reply.
  ReqKey::Request(developerVersion, whileAlive([this](const ReqKey& reply) {
                    if (!reply.IsSucceed()) return;
                    loginHandler = std::make_shared<TestLoginHandler>();
                    loginHandler->login(input->text(), whileAlive(&LogInHandler::SetCreateIdState), IsAskLoginUI);
                  }));
}

// ---- Opening the lobby

void LogInHandler::LogInit() {
  show({});
  tell("PATCH_LOGIN_INFO");
  input->setText("done");
  start(WaitforSocketOpen());
}

// Waits for the requests that were sent after the login's reply, as their replies would be lost with this scene.
Sequence LogInHandler::WaitforSocketOpen() {
  co_await nextFrame();
  // Bounds the wait, so that a hanging request can't keep the lobby closed: if the clock shows 12
  // here, the lobby opens soon after 17 at the latest.
  const double limit = gameClock().realTime + replyTime;
  co_await until([limit] { return !findFirst<HttpAgent>() || gameClock().realTime > limit; });
  GameMaster::Instance()->SceneToUIFlow();
}

// ---- Screen

void LogInHandler::show(const GameObject& step) {
  // An empty `step` equals no existing panel and so hides them all. Panels that aren't set are
  // skipped.
  for (const GameObject& panel : {FirstUserCheck, JoinSelect, SelectServerUI, CreateIdSet, DeveloperSet})
    if (panel) panel->setActive(panel == step);
  // Because this hides the text, tell must be called after show and not before.
  if (LoginingText) LoginingText->object().setActive(false);
}

void LogInHandler::tell(const char* key) {
  if (!LoginingText) return;
  LoginingText->setText(Lang::MSG(key));
  LoginingText->object().setActive(true);
}

void LogInHandler::openSoon(const GameObject& panel) {
  PlayButtonSound();
  // The panel is tested when the delay has passed, as it may be gone by then.
  after(pressTime, [panel] {
    if (panel) panel->setActive(true);
  });
}

void LogInHandler::disableForAWhile(const Ref<Button>& button) {
  button->setInteractable(false);
  // PopUpBtn enables both buttons, so it needn't know which one was disabled.
  after(restTime, &LogInHandler::PopUpBtn);
}

void LogInHandler::PopUpBtn() {
  CreateIdBtn->setInteractable(true);
  loginBtn->setInteractable(true);
}

void LogInHandler::PlayTouchSound() { SoundManager::instance()->PlayUISound(SoundManager::button_touch); }
void LogInHandler::PlayButtonSound() { SoundManager::instance()->PlayUISound(SoundManager::button_normal); }
