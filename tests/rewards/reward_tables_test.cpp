// The tables of rankings.
#include "../game_test.h"
#include "core/ui_data_manager.h"
#include "rewards/weekly_reward_script.h"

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

TEST_F(RewardTablesTest, RankingsAreListedByKindWithoutThoseGivenUp) {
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
