#include "core/ui_data_manager.h"

#include "core/lang.h"
#include "core/script_manager.h"
#include "core/time_util.h"

REGISTER(UIDataManager)

// Rows take their texts along while they are read.
void UIDataManager::Init() {
  isInitSuccess = false;
  const bool texts = Lang::Instance()->init();
  const bool tables = ScriptManager::LoadAllScripts();
  isInitSuccess = texts && tables;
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
