/*
 * Handles the outcome of requests about a logged-in player's account. Linking a guest's game
 * stores the sign-in service's id in the settings, while moving to another game drops the one-time
 * password. Both then clear the guest id, save the settings and restart the game, so that the next
 * start finds its account from the saved data.
 */
#include "login/account_requests.h"

#include "app/game_end.h"
#include "core/base/setting_manager.h"
#include "login/log_in_handler.h"
#include "net/credentials.h"
#include "rules/errors.h"
#include "services/facebook_manager.h"
#include "services/google_play_manager.h"

namespace {

SettingManager::SettingData& settings() { return SettingManager::Instance()->settingData; }

// Saves the settings first, as the restart reads them from the file.
void restartWithoutGuest() {
  Credentials().setGuestId("");
  SettingManager::Instance()->SaveSetting();
  GameEnd::DestorySingletonAndGameStart();
}

// Clears the one-time password, which would log in to the old game again.
void leaveGuestGame() {
  LogInHandler::otp.clear();
  restartWithoutGuest();
}

// AccountTaken gets no warning here, because the caller answers it with an offer to switch games.
void warnUnlessTaken(const HttpHandler& reply) {
  if (reply.E != codeOf(Error::AccountTaken)) WarnOfError(reply);
}

}  // namespace

void FcmRegister::Request(const std::string& nickname, const std::string& reg_id) {
  HttpAgent::NEW()->RequestAuth({{"nickname", nickname},
                                 {"reg_id", Credentials().hashFor(reg_id)},
                                 {"lang", int(SettingManager::Instance()->getLocal())}},
                                Callback());
}

void GuestToGoogle::Succeed() {
  // Must be set before the restart, which saves the settings. LoadPastId then picks GOOGLE from
  // this id.
  settings().googleId = GooglePlayManager::Instance()->GetUserId();
  restartWithoutGuest();
}
void GuestToGoogle::Failed() { warnUnlessTaken(*this); }

void GuestToFacebook::Succeed() {
  settings().facebookId = FacebookManager::Instance()->GetUserId();
  restartWithoutGuest();
}
void GuestToFacebook::Failed() { warnUnlessTaken(*this); }

void GuestToMoveGoogle::Succeed() { leaveGuestGame(); }
void GuestToMoveFacebook::Succeed() { leaveGuestGame(); }
