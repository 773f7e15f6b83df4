#include "net/requests/shop_requests.h"

#include "data/player/user_data.h"
#include "data/player/user_record.h"
#include "engine/base/random.h"
#include "events/event_record.h"
#include "net/login/ui_data_manager.h"
#include "net/requests/reply_rules.h"
#include "research/research_script.h"
#include "rewards/popup_reward.h"

using Place = RecordTypes::Place;

namespace {

void pay(const AddResourceData& price) {
  UserData& user = *UserData::Instance();
  if (price.gold > 0) user.DecGold(price.gold);
  if (price.chip > 0) user.DecChip(price.chip);
  if (price.ballSuper > 0) user.DecBallSuper(price.ballSuper);
  for (const int spray : price.spray) user.DecSpray(spray, 1);
  for (const int mod : price.mod) user.DecMod(mod, 1);
  for (const int item : price.item) user.DecItem(item, 1);
}

std::vector<PopupRewardItem::Reward> getDirectionItem(const EventFoolsDayBox& box) {
  using Type = PopupReward::ResourceType;
  std::vector<PopupRewardItem::Reward> cards;
  const auto add = [&](Type type, std::initializer_list<int> values) {
    for (const int value : values)
      if (value > 0) cards.push_back(PopupRewardItem::GET_REWARD(type, value));
  };
  add(Type::Gold, {box.r_gold_1, box.r_gold_2, box.r_gold_3});
  add(Type::Chip, {box.r_chip_1, box.r_chip_2, box.r_chip_3});
  add(Type::Spray, {box.r_spray_id_1, box.r_spray_id_2, box.r_spray_id_3});
  add(Type::Mod, {box.r_mod_id_1, box.r_mod_id_2, box.r_mod_id_3});
  add(Type::Item, {box.r_item_id_1, box.r_item_id_2, box.r_item_id_3});
  engine::shuffle(cards);
  return cards;
}

}  // namespace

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

void BannerChange::Succeed() { UserData::Instance()->SetBanner(banner_id); }

void ResearchReward::Succeed() {
  UserRecord& record = *UserRecord::Instance();
  record.AddResearch(research_id);
  const TableRow<ResearchScript> goal = ResearchScript::GET(research_id);
  if (!goal) return;
  pay(goal->price());
  const AddResourceData gained = goal->reward();
  for (const int hero : gained.hero) record.UpdateGetHeroID(hero);
  record.UpdateResearchCount(goal->Kind == ResearchScript::ITEM, goal->Kind == ResearchScript::MOD);
  UserData::Instance()->IncResouce(Place::Research, gained, std::to_string(research_id));
  noteLessonsAndResearch();
}

void EventFoolsDayBox::Succeed() {
  AddResourceData gained;
  gained.AddGold({r_gold_1, r_gold_2, r_gold_3}).AddChip({r_chip_1, r_chip_2, r_chip_3});
  gained.AddSpray({r_spray_id_1, r_spray_id_2, r_spray_id_3});
  gained.AddMod({r_mod_id_1, r_mod_id_2, r_mod_id_3}).AddItem({r_item_id_1, r_item_id_2, r_item_id_3});
  UserData::Instance()->IncResouce(Place::EventAprilFoolBox, gained, "");
  noteLessonsAndResearch();
  PopupReward::OPEN({}, PopupReward::OpenType::AprilFool, false, "", getDirectionItem(*this), {});
}

void EventFoolsDayLulu::Succeed() { EventRecord::Instance()->SetEventFoolLuluClear(); }
