#include "lobby/options/account_page.h"

#include "app/game_end.h"
#include "app/start/terms_of_use.h"
#include "community/clan/clan_data.h"
#include "core/base/logger.h"
#include "core/base/setting_manager.h"
#include "core/base/time_util.h"
#include "core/ui/popup_message.h"
#include "core/ui/prefer_no.h"
#include "data/player/user_data.h"
#include "data/records/record_data.h"
#include "engine/base/format.h"
#include "engine/data/json.h"
#include "engine/device/services.h"
#include "engine/scene/scene_object.h"
#include "engine/ui/text.h"
#include "lobby/options/setting_option.h"
#include "lobby/ui_view_manager.h"
#include "login/account_requests.h"
#include "login/login_handlers.h"
#include "net/credentials.h"
#include "rules/errors.h"
#include "services/google_play_manager.h"

using namespace engine;

REGISTER(AccountPage)

namespace {

using LoginType = LogInHandler::LOGIN_TYPE;

std::string nameOfLogin(LoginType type) { return Lang::MSG("LOGIN_TYPE_" + nameOf(type)); }

// Returns the last letters of a guest's id, enough to recognise it. The whole id is a credential: it logs in from any
// device.
std::string endOf(const std::string& guestId) {
  constexpr std::size_t letters = 4;
  return "…" + guestId.substr(guestId.size() - std::min(letters, guestId.size()));
}

bool canLink() { return services().games->isOffered() || services().social->isOffered(); }

void forget(LoginType type) {
  SettingManager::SettingData& data = SettingManager::Instance()->settingData;
  if (type == LogInHandler::GUEST) Credentials().setGuestId("");
  if (type == LogInHandler::GOOGLE) data.googleId.clear();
  if (type == LogInHandler::FACEBOOK) data.facebookId = data.token = data.ExpirationTime = "";
}

// Logs out and restarts. Clears the one-time password, which would log in to the same account again.
void leave(LoginType type) {
  SettingManager::Instance()->SaveSetting();
  ILoginHandler::For(type)->logout();
  LogInHandler::otp.clear();
  GameEnd::DestorySingletonAndGameStart();
}

}  // namespace

void AccountPage::onStarted() {
  const SettingManager::SettingData& data = SettingManager::Instance()->settingData;
  Account->setText(data.id);
  const auto take = [this](const std::string& id, LoginType type) {
    if (id.empty()) return;
    Account->setText(type == LogInHandler::GUEST ? endOf(id) : id);
    loginType = type;
  };
  take(Credentials().guestId(), LogInHandler::GUEST);
  take(data.googleId, LogInHandler::GOOGLE);
  take(data.facebookId, LogInHandler::FACEBOOK);

  accountImageNone->setActive(loginType == LogInHandler::NONE);
  accountImageGuest->setActive(loginType == LogInHandler::GUEST);
  accountImageGoogle->setActive(loginType == LogInHandler::GOOGLE);
  accountImageFacebook->setActive(loginType == LogInHandler::FACEBOOK);
  GooglePlayAchievement->setActive(loginType == LogInHandler::GOOGLE);
  ResetButton->setActive(loginType != LogInHandler::NONE);
  ChangePaenl->setActive(loginType == LogInHandler::GUEST && canLink());
  LogoutPanel->setActive(loginType == LogInHandler::GOOGLE || loginType == LogInHandler::FACEBOOK);
}

// Cancels a pending move to another account when the options close, but not when another page of them is opened.
void AccountPage::onDisabled() {
  if (!object().parent()->activeInTree()) showMove(false);
}

void AccountPage::clickTerms() { TermsOfUse::OPEN(); }

void AccountPage::clickQuestion() {
  object().getInParents<SettingOption>()->close();
  UIViewManager::Instance()->PushView(View::question);
}

void AccountPage::clickShowAchievement() { GooglePlayManager::Instance()->Achievement->ShowAchievementsUI(); }

void AccountPage::clickAccountChnage(int type) {
  if (type == loginType) return;
  // Removes the callback first: an earlier attempt may have left it in the list.
  const auto link = [this]<class Handler>(Handler handler, auto answer) {
    Handler::changeFailCallback.remove(this, answer);
    Handler::changeFailCallback.add(this, answer);
    handler.changeAccount();
  };
  if (type == LogInHandler::GOOGLE) link(GoogleLoginHandler(), &AccountPage::moveAccountGoogle);
  if (type == LogInHandler::FACEBOOK) link(FacebookLoginHandler(), &AccountPage::moveAccountFacebook);
}

void AccountPage::moveAccountGoogle(const std::string& data, const std::string& token) {
  GoogleLoginHandler::changeFailCallback.remove(this, &AccountPage::moveAccountGoogle);
  moveAccount(LogInHandler::GOOGLE, data, token);
}

void AccountPage::moveAccountFacebook(const std::string& data, const std::string& token) {
  FacebookLoginHandler::changeFailCallback.remove(this, &AccountPage::moveAccountFacebook);
  moveAccount(LogInHandler::FACEBOOK, data, token);
}

void AccountPage::moveAccount(LoginType type, const std::string& data, const std::string& token) {
  AccountData there;
  if (const JsonError error = fromJson(data, there)) {
    Logger::Error("the other account: {0}", error.text);
    PopupMessage::MSG_WARNING({}, Lang::ERROR_MSG(int(Error::AccountTaken)));
    return;
  }
  const auto day = [](Date date) { return toText(date, "yyyy.MM.dd"); };
  const auto rate = [](int exp) { return format("{0}%", UserData::GetSyncRate(exp)); };
  const auto bought = [](int purchases) { return purchases > 0 ? "O" : "X"; };
  MoveLastLogin->setText(day(TimeUtil::ConverterServerTimeToDateTimeUTC(there.last_login)));
  MoveNickname->setText(there.nickname);
  MoveSync->setText(rate(there.exp));
  MovePurchase->setText(bought(there.count));
  NowLastLogin->setText(day(Date::localNow()));
  NowNickname->setText(UserData::Instance()->Nickname);
  NowSync->setText(rate(UserData::Instance()->Exp));
  NowPurchase->setText(bought(there.t_count));
  changeData = {type, token};
  showMove(true);
}

void AccountPage::showMove(bool on) {
  AccountPanel->setActive(!on);
  MoveAccountPanel->setActive(on);
  if (!on) changeData = {};
}

void AccountPage::OnClickChangeAccountOk() {
  if (changeData.changeType == LogInHandler::NONE) return;
  const auto move = [chosen = changeData] {
    if (chosen.changeType == LogInHandler::FACEBOOK)
      GuestToMoveFacebook::Request(chosen.token);
    else
      GuestToMoveGoogle::Request(chosen.token);
  };
  const std::string text = format(Lang::MSG("ACCOUNT_CHANGE_QUESTION"), nameOfLogin(changeData.changeType));
  preferNo(PopupMessage::QUESTION({}, "", text, "", true, move));
}

void AccountPage::OnClickChangeAccountCancel() { showMove(false); }

void AccountPage::clickLogout() {
  SettingManager::SettingData& data = SettingManager::Instance()->settingData;
  data.id.clear();
  if (loginType == LogInHandler::NONE) return;
  for (const LoginType type : {LogInHandler::GUEST, LogInHandler::GOOGLE, LogInHandler::FACEBOOK}) forget(type);
  leave(loginType);
}

void AccountPage::clickReset() {
  const std::string text = format(Lang::MSG("ACCOUNT_RESET_QUESTION"), nameOfLogin(loginType));
  preferNo(PopupMessage::QUESTION({}, Lang::MSG("Reset"), text, "", true, [this] {
    PopupMessage::MSG_INPUT({}, Lang::MSG("Reset"), Lang::MSG("ACCOUNT_RESET_QUESTION2"), "", true,
                            [this](const std::string& typed) { reset(typed); });
  }));
}

// Resets the account if the player has typed the word from the question. Refuses while the player is in a clan or waits
// to join one.
void AccountPage::reset(const std::string& typed) const {
  if (typed != Lang::MSG("Reset")) return void(PopupMessage::MSG_WARNING({}, Lang::MSG("ACCOUNT_RESET_INPUT_FAIL")));
  if (ClanData::Instance()->state != ClanData::None)
    return void(PopupMessage::MSG_WARNING({}, Lang::MSG("ACCOUNT_RESET_FAIL")));
  InitAccount::Request([type = loginType](const InitAccount& reply) {
    if (!reply.IsSucceed() || type == LogInHandler::NONE) return;
    guarded("deleting the account's files", RecordData::deleteFilesOfAccount);
    forget(type);
    leave(type);
  });
}
