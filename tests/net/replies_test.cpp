// Replies that our own server never sends.
#include "core/base/capped_sum.h"
#include "data/player/hero_data.h"
#include "data/player/hero_requests.h"
#include "data/player/lineup_requests.h"
#include "data/tables/tutorial_script.h"
#include "lobby/lobby_requests.h"
#include "modes/campaign/league/league_requests.h"
#include "modes/start_requests.h"
#include "server/play_test.h"
#include "shop/shop_requests.h"
#include "tutorial/tutorial_requests.h"

using namespace engine;

namespace {

struct ReplyTest : PlayTest {
  ReplyTest() { logIn(); }

  template <class T>
  static T read(const std::string& json) {
    T reply;
    EXPECT_FALSE(fromJson(json, reply)) << json;
    return reply;
  }
  template <class T>
  static void apply(const std::string& json) {
    read<T>(json).Succeed();
  }
};

}  // namespace

TEST_F(ReplyTest, InvalidRepliesChangeNothing) {
  const int packet = HttpAgent::GET_PACKET_NUMBER();
  const std::pair<void (*)(const std::string&), const char*> cases[] = {
      {apply<TestLogin>, R"({"gold":1})"},
      {apply<StageEnd>, R"({"stage_id":99,"stage_now":1,"r_gold":5})"},
      {apply<StageReward>, R"({"stage_id":1,"kind":["r_gold","r_chip"],"value":[5]})"},
      {apply<MissionReward>, R"({"number":5,"r_gold":5})"},
      {apply<ClickSchoolReward>, R"({"click_school_id":999})"},
      {apply<MessageRecvAll>, R"({"r_gold":5,"r_rare_mod_id":"201,202","r_rare_mod_count":"2"})"},
      {apply<TodayHeroPurchase>, R"({"hero_id":9,"skin_id":"3,x"})"},
      {apply<NoticeList>, R"({"numbers":[2,1],"titles":["a"],"date":["",""]})"},
      {apply<ModEquip>, R"({"mod_index":5,"mod_id":101})"},
      {apply<HeroExplorationStart>, R"({"number":0,"c_gold":5})"},
      {apply<HeroSetChainAttack>, R"({"kind":8})"},
      {apply<LeagueStart>, R"({"enemy_hero_info":[{"id":1}]})"},
      {apply<LeagueEnd>, R"({"r_gold":5,"rank_list":{"rank":[1]}})"},
  };
  for (const auto& [handler, json] : cases) EXPECT_THROW(handler(json), UnreadableReply) << json;
  EXPECT_EQ(HttpAgent::GET_PACKET_NUMBER(), packet);
  EXPECT_FALSE(user.IsRewardStageSuperball(1));
  expectAccountsMatch();
}

TEST_F(ReplyTest, RewardListsMatchByIndex) {
  apply<MessageRecvAll>(R"({"r_rare_mod_id":"201,202","r_rare_mod_count":"2,1"})");
  const int gold = user.Gold;
  apply<StageReward>(R"({"stage_id":1,"kind":["r_gold","x",null,"r_mod_id"],"value":[500,7,8,202]})");
  EXPECT_EQ(user.Gold, gold + 500);
  EXPECT_EQ(user.GetAllMods().at(201), 2);
  EXPECT_EQ(user.GetAllMods().at(202), 2);
  apply<LeagueEnd>(R"({"r_item_id":101})");
  EXPECT_EQ(user.GetAllItems().at(101), 1);
}

TEST_F(ReplyTest, BallReplyCorrectsCounts) {
  user.UpdateBalls(90, 80);
  ask<BallOpen>(0);
  EXPECT_EQ(std::pair(int(user.Ball), int(user.BallSuper)), std::pair(stored().ball, stored().ball_super));
}

TEST_F(ReplyTest, ResourceListsAndLevelAverage) {
  std::string got;
  BallOpen::incResource({101, 0, -3, 102}, [&](int id) { got += std::to_string(id) + " "; });
  BallOpen::incResource({7, 0}, [&](int id, int count) { got += format("{0}x{1}", id, count); });
  EXPECT_EQ(got, "101 102 7x1");

  const auto hero = [](int rank, int tech) { return std::make_shared<HeroData>(1, rank, tech); };
  EXPECT_EQ(SummonStart::CalculationRTAvg({hero(3, 1), nullptr, hero(5, 3), nullptr, nullptr}), 3);
  EXPECT_EQ(SummonStart::CalculationRTAvg({}), 0);
}

TEST_F(ReplyTest, HugeNumbersAreCapped) {
  constexpr int highest = std::numeric_limits<int>::max(), lowest = std::numeric_limits<int>::min();
  logIn("Rowan", [](PlayerState& account) {
    account.school_record_info.LeagueBoxOpen = highest;
    account.hero_info.front().r = highest;
  });
  EXPECT_EQ(record.LeagueBoxOpen, largestAmount);
  EXPECT_EQ(HeroData::GET(stored().hero_info.front().id)->Rank, largestAmount);
  EXPECT_GT(HeroData::GET(stored().hero_info.front().id)->Power, 0);

  game->answer<LeagueReward>([](const auto&, LeagueReward& reply) { reply.r_gold = highest, reply.l_box = lowest; });
  ask<LeagueReward>(1);
  EXPECT_EQ(record.LeagueBoxOpen, largestAmount + 1);
  EXPECT_EQ(record.LeagueBox, -largestAmount);
  EXPECT_EQ(user.Gold, largestAmount);
}

TEST_F(ReplyTest, PartialNoticeListKeepsNotices) {
  ask<NoticeList>();
  const std::size_t count = RecordManager::Instance()->GetNoticeDataList().size();
  ASSERT_GT(count, 0u);
  const int newest = RecordManager::Instance()->GetNewestNoticeNumber();
  for (const std::string& numbers : {R"(,"numbers":[)" + std::to_string(newest) + "]", std::string()}) {
    apply<NoticeList>(R"({"m_c":3)" + numbers + "}");
    EXPECT_EQ(RecordManager::Instance()->GetNoticeDataList().size(), count) << numbers;
  }
}

TEST_F(ReplyTest, MissingMissionIsKept) {
  apply<TimeUpdate>(R"({"w_w_m_1":{"i":1,"c":3},"w_w_m_2":{"i":3}})");
  apply<StageEnd>(R"({"stage_id":1,"stage_now":2,"w_w_m_2":{"i":3,"c":1}})");
  EXPECT_EQ(record.GetWorldMission(0).c, 3);
  EXPECT_EQ(record.GetWorldMission(1).c, 1);
}

TEST_F(ReplyTest, ClosedLeagueShowsLocalHours) {
  setLocalOffset(std::chrono::hours(9));
  read<LeagueStart>(R"({"E":"19"})").Failed();
  setLocalOffset({});
  EXPECT_EQ(takeBoxText(), "The league is counting its points from 09:00 to 10:00.");
}

TEST_F(ReplyTest, LastTutorialStepIsReportedOnce) {
  int reports = 0;
  game->answer<TutorialPlay>([&, last = TutorialScript::LAST_TUTORIAL_ID()](const auto&, TutorialPlay& reply) {
    reply.play_id = ++reports < 10 ? last : 0;
  });
  ask<TutorialPlay>(102, 0);
  EXPECT_EQ(reports, 2);
}
