#include "net/requests/shop_requests.h"

#include "data/player/user_data.h"
#include "data/player/user_record.h"
#include "events/event_record.h"
#include "net/login/ui_data_manager.h"
#include "net/requests/reply_rules.h"
#include "research/research_script.h"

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

// Another reply has brought balls since this was sent, or may still bring some.
bool areBallsOnTheirWay(const BallOpen& reply) {
  const UserData& user = *UserData::Instance();
  return engine::findAll<HttpAgent>().size() > 1 || user.Ball != reply.heldBall ||
         user.BallSuper != reply.heldBallSuper;
}

}  // namespace

void BallOpen::Request(int kind, const Callback& callback) {
  BallOpen record;
  record.heldBall = UserData::Instance()->Ball;
  record.heldBallSuper = UserData::Instance()->BallSuper;
  Post({{"super", kind}}, callback, record);
}

// The server's counts hold, so a wrong one mends itself. Only while others are on their way is this ball counted off:
// whether the server's counts have them already can't be told.
void BallOpen::Succeed() {
  UserData& user = *UserData::Instance();
  if (!areBallsOnTheirWay(*this))
    user.UpdateBalls(ball, ball_super);
  else if (is_super)
    user.DecBallSuper(1);
  else
    user.DecBall(1);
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
