#include "net/login/ui_data_manager.h"

#include "app/script_manager.h"
#include "core/base/time_util.h"
#include "core/tables/lang.h"
#include "data/player/user_data.h"
#include "net/requests/account_requests.h"
#include "net/services/firebase_manager.h"

REGISTER(UIDataManager)

// Rows take their texts along while they are read.
void UIDataManager::Init() {
  isInitSuccess = false;
  const bool texts = Lang::Instance()->init();
  const bool tables = ScriptManager::LoadAllScripts();
  isInitSuccess = texts && tables;
}

void UIDataManager::fcmRegister() const {
  const FirebaseManager& service = *FirebaseManager::Instance();
  const std::string& nickname = UserData::Instance()->Nickname;
  const std::string id = service.Push->getRegistrationId();
  if (service.IsInitialized && !nickname.empty() && !id.empty()) FcmRegister::Request(nickname, id);
}

void UIDataManager::setMessageCount(int count) {
  messageCount_ = count;
  MessageCountChangeEvent();
}

void UIDataManager::setTodayHero(int id, int price, const std::string& serverTime) {
  TodayHeroID = id;
  TodayHeroPrice = price;
  TodayHeroExpirationTime = TimeUtil::ConverterServerTimeToDateTimeUTC(serverTime);
}
