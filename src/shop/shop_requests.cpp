#include "shop/shop_requests.h"

#include "core/base/id_list.h"
#include "data/player/ui_data_manager.h"
#include "data/player/user_data.h"
#include "data/player/user_record.h"
#include "lobby/alarms/popup_alarm_manager.h"

using Place = RecordTypes::Place;

void BallOpen::Succeed() {
  UserData::Instance()->UpdateBalls(ball, ball_super);
  addresourceData.AddGold(r_gold).AddChip({r_chip_1, r_chip_2});
  addresourceData.AddMod({r_mod_id_1, r_mod_id_2}).AddItem({r_item_id_1, r_item_id_2});
  addresourceData.AddSpray(r_spray_id).AddSkin(r_skin_id).AddHero(r_hero_id);
  UserData::Instance()->IncResouce(is_super ? Place::BallSuper : Place::Ball, addresourceData, "");
  UserRecord::Instance()->UpdateOpenCount(!is_super, is_super, 0, 0);
  noteLessonsAndResearch();
  UIDataManager::Instance()->SetSuperBallOpenCount(open_ball_super);
}

void BallOpen::incResource(const std::vector<int>& ids, const std::function<void(int)>& action) {
  for (const int id : ids)
    if (id > 0) action(id);
}

void BallOpen::incResource(const std::vector<int>& ids, const std::function<void(int, int)>& action) {
  incResource(ids, [&action](int id) { action(id, 1); });
}

void TodayHeroPurchase::Succeed() {
  const std::optional<std::vector<int>> skins = splitIds(skin_id);
  expect(skins.has_value(), "skins that are no numbers");
  AddResourceData gained;
  gained.AddHero(hero_id);
  for (const int skin : *skins) gained.AddSkin(skin);
  UserData::Instance()->IncResouce(Place::RelayStationToday, gained, "");
  UserData::Instance()->UpdateBallSuper(ball_super);
  noteLessonsAndResearch();
}
