#include "data/player/ui_data_manager.h"

#include "core/base/time_util.h"

REGISTER(UIDataManager)

void UIDataManager::setMessageCount(int count) {
  messageCount_ = count;
  MessageCountChangeEvent();
}

void UIDataManager::setTodayHero(int id, int price, const std::string& serverTime) {
  TodayHeroID = id;
  TodayHeroPrice = price;
  TodayHeroExpirationTime = TimeUtil::ConverterServerTimeToDateTimeUTC(serverTime);
}
