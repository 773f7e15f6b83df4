#include "events/event_requests.h"

#include "data/player/add_resource_data.h"
#include "data/player/ui_data_manager.h"
#include "data/player/user_data.h"
#include "events/event_record.h"
#include "lobby/alarms/popup_alarm_manager.h"

void EventFoolsDayBox::Succeed() {
  AddResourceData gained;
  gained.AddGold({r_gold_1, r_gold_2, r_gold_3}).AddChip({r_chip_1, r_chip_2, r_chip_3});
  gained.AddSpray({r_spray_id_1, r_spray_id_2, r_spray_id_3});
  gained.AddMod({r_mod_id_1, r_mod_id_2, r_mod_id_3}).AddItem({r_item_id_1, r_item_id_2, r_item_id_3});
  UserData::Instance()->IncResouce(RecordTypes::Place::EventAprilFoolBox, gained, "");
  EventRecord::Instance()->SetAprilFoolEventDayBoxClear(time);
  noteLessonsAndResearch();
}

void EventFoolsDayLulu::Succeed() {
  EventRecord::Instance()->SetEventFoolLuluClear();
  UIDataManager::Instance()->messageCame();
}

void EventWordCompletion::Request(int word, const Callback& callback) {
  EventWordCompletion record;
  record.completed = word;
  Post({{"index", word}}, callback, record);
}

void EventWordCompletion::Succeed() {
  EventRecord::Instance()->UpdateRewardWord(completed);
  UIDataManager::Instance()->messageCame();
}

void EventWordExchange::Request(int exchange, const Callback& callback) {
  EventWordExchange record;
  record.chosen = exchange;
  Post({{"index", exchange}}, callback, record);
}

void EventWordExchange::Succeed() {
  EventRecord::Instance()->UseWordEventPoint(priceOf(chosen));
  UIDataManager::Instance()->messageCame();
}

void AppReview::Succeed() { UIDataManager::Instance()->messageCame(); }
