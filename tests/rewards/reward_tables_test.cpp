// Tables of banners and rankings.
#include "data/player/ui_data_manager.h"
#include "engine/base/date.h"
#include "game_test.h"
#include "rewards/banner_script.h"
#include "rewards/weekly/weekly_reward_script.h"

using namespace engine;

namespace {

struct RewardTablesTest : GameTest {
  RewardTablesTest() { UIDataManager::Instance()->Init(); }

  template <class Script>
  bool load(const std::string& text) {
    content->add(Script::GET_SCRIPT_NAME(), text);
    return Script::INIT();
  }
};

}  // namespace

TEST_F(RewardTablesTest, BannerFormatsServerValues) {
  setLocalOffset(std::chrono::hours(9));
  const std::tuple<BannerScript::INFO, const char*, const char*> cases[] = {
      {BannerScript::DATE, "2020-03-01 18:30:00", "2020.03.02"},
      {BannerScript::DATE, "never", ""},
      {BannerScript::SYNC, "499", "20%"},
      {BannerScript::SYNC, "a lot", ""},
      {BannerScript::TotalLeague, "12", "12"},
      {BannerScript::INFO(98), "as sent", "as sent"},
  };
  for (const auto& [info, value, shown] : cases) {
    BannerScript banner;
    banner.Info = info;
    EXPECT_EQ(banner.ConvertInfo(value), shown) << info << " " << value;
  }
  setLocalOffset(std::nullopt);
}

TEST_F(RewardTablesTest, RankingsAreListedByKindWithoutDiscontinued) {
  ASSERT_TRUE(
      load<WeeklyRewardScript>("301,1,name,desc,0,0\n"
                               "153,1,name,desc,0,0\n"
                               "\n"
                               "101,1,name,desc,0,0\n"
                               "205,2,name,desc,0,0\n"
                               "201,1,name,desc,0,0\n"));
  std::vector<int> ids;
  for (const auto& ranking : WeeklyRewardScript::GET_LIST(WeeklyRewardScript::Normal)) ids.push_back(ranking->id);
  EXPECT_EQ(ids, (std::vector{301, 101, 201}));
  EXPECT_TRUE(WeeklyRewardScript::GET(153));
  EXPECT_EQ(WeeklyRewardScript::GET_FIRST_ID(WeeklyRewardScript::Normal), 301);
  EXPECT_EQ(WeeklyRewardScript::GET_FIRST_ID(WeeklyRewardScript::WORLD), 0);
}
