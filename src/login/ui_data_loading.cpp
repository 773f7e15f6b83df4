#include "app/script_manager.h"
#include "core/tables/lang.h"
#include "data/player/ui_data_manager.h"
#include "data/player/user_data.h"
#include "login/account_requests.h"
#include "services/firebase_manager.h"

// Loads the texts before the tables, as rows copy their texts while they are read.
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
