#include "data/player/user_data.h"

#include "data/player/add_resource_data.h"
#include "data/records/record_manager.h"
#include "data/tables/item_script.h"
#include "data/tables/mod_script.h"
#include "data/tables/stage_data_script.h"
#include "game_test.h"
#include "player_test.h"

using namespace engine;

namespace {

struct UserDataTest : PlayerTest {
  int count = 0;
};

}  // namespace

TEST_F(UserDataTest, SyncGradeFollowsExperience) {
  struct {
    int exp, index, rate, next;
  } const cases[] = {{9, 0, 1, 10}, {10, 1, 5, 50}, {2999, 3, 50, 3000}, {5999, 4, 80, 6000}, {6000, 5, 99, 0}};
  for (const auto& [exp, index, rate, next] : cases) {
    user.UpdateExp(exp);
    EXPECT_EQ(user.GetSyncIndex(), index);
    EXPECT_EQ(UserData::GetSyncRate(exp), rate);
    EXPECT_EQ(user.GetNextSyncExp(), next);
  }
  EXPECT_EQ(user.GetSync(), "<color=#B85FF1FF>99%</color>");
}

TEST_F(UserDataTest, InventoryIsLimited) {
  login();
  const int spray = 1, legendary = first<ModScript>(UIDefine::LEGENDARY), super = first<ModScript>(UIDefine::SUPER);
  user.IncSpray(spray, 70);
  user.IncSpray(spray, 70);
  EXPECT_TRUE(user.GetSprayCount(spray, count));
  EXPECT_EQ(count, 99);
  user.DecSpray(spray, 99);
  EXPECT_FALSE(user.IsOwnSpray(spray));

  user.IncMod(legendary, 1);
  user.IncMod(legendary, 1);
  user.IncMod(super, 1);
  EXPECT_EQ(user.GetModRankCount(UIDefine::LEGENDARY), 1);
  EXPECT_EQ(user.GetModCount(ModScript::GET(legendary)->GetDivision()), 1);
  EXPECT_EQ(user.GetAllMods().begin()->first, super) << "the super ones come first";
  user.DecMod(legendary, 2);
  EXPECT_EQ(user.GetModRankCount(UIDefine::LEGENDARY), 0);
  EXPECT_FALSE(user.GetModCount(legendary, count));

  const int item = first<ItemScript>(UIDefine::RARE);
  user.IncItem(item, 1);
  EXPECT_EQ(user.GetItemRankGradeCount(UIDefine::RARE, 4), 1) << "grades count for legendary items alone";
  EXPECT_EQ(user.GetItemDivisionCount(ItemScript::GET(item)->GetDivision()), 1);
  EXPECT_EQ(user.GetItemRankGradeCount(UIDefine::LEGENDARY, 0), 0);
}

TEST_F(UserDataTest, StageProgressUntilCompletion) {
  login();
  const int parts = StageDataScript::GET(1)->SubStageCount;
  user.SetStageUpgradeOrDowngrade(1, 9);
  EXPECT_EQ(user.GetStageNow(1), 1);
  user.SetStageNow(1, parts + 1);
  EXPECT_TRUE(user.IsCompletedStage(1));
  EXPECT_FALSE(user.IsCompletedStage());
  user.SetStageNow(1, 1);
  EXPECT_EQ(user.GetStageNow(1), parts + 1);
  user.SetStageUpgradeOrDowngrade(1, parts + 2);
  EXPECT_EQ(user.GetStageNow(1), parts + 2);

  for (int stage = 1; stage <= 9; ++stage) user.SetCompleteChallenge(stage, 2);
  EXPECT_FALSE(user.IsCompleteChallenge(1, 1));
  EXPECT_FALSE(user.IsCompleteChallengeLevel(2));
  user.SetCompleteChallenge(10, 2);
  EXPECT_TRUE(user.IsCompleteChallengeLevel(2));
}

TEST_F(UserDataTest, UnknownThingsAreIgnoredAtLogin) {
  loadTables();
  user.Init("Rowan", 0, 0, 0, 0, 0, 0, {{.id = 1, .stage_now = 3, .s_f = {1}}}, {1, 999}, {{1, 2}, {98, 1}},
            {{101, 1}, {7, 1}}, {{1, 500}, {9999, 1}});
  EXPECT_EQ(user.GetStageNow(1), 3);
  EXPECT_EQ(user.GetStageNow(2), 1);
  EXPECT_FALSE(user.IsCompleteChallenge(1, 9));
  EXPECT_FALSE(user.IsOwnSkin(999));
  EXPECT_EQ(user.GetAllMods().size(), 1u);
  EXPECT_EQ(user.GetAllItems(), (UserData::Counts{{1, 99}}));
  EXPECT_EQ(log.count("to own"), 4);
  EXPECT_EQ(log.count("of stage 2;"), 1);
}

TEST_F(UserDataTest, RewardIsCreditedAndRecorded) {
  login();
  int changes = 0;
  const int token = UserData::OnUpdateDataEvent.add([&](UserData&) { ++changes; });
  AddResourceData reward;
  reward.AddGold(300).AddBallSuper(1).AddMod(101, 2).AddItem(1).AddSkin(1).AddSpray(2).AddHero(3);
  user.IncResouce(RecordManager::Place::None, reward, "");
  EXPECT_EQ(records.GetRecordAllCount(), 0);
  user.IncResouce(RecordManager::Place::World, reward, "1,2");
  EXPECT_EQ(changes, 2);
  UserData::OnUpdateDataEvent.remove(token);
  EXPECT_EQ(user.Gold, 600);
  EXPECT_EQ(user.BallSuper, 2);
  EXPECT_TRUE(user.GetModCount(101, count));
  EXPECT_EQ(count, 4);
  EXPECT_TRUE(user.IsOwnSkin(1) && user.IsOwnSpray(2) && HeroData::GET(3)->IsOwn);
  EXPECT_EQ(UserRecord::Instance()->HeroCollection, std::vector{3});
  EXPECT_EQ(records.GetRecordAllCount(), 1);
}

TEST_F(UserDataTest, DayEndAndWeeklyRewards) {
  const double now = Date::utcNow().toUnix();
  EXPECT_FALSE(user.ValidStandardTime());
  user.UpdateTime(now + 60, now - 60);
  EXPECT_TRUE(user.ValidStandardTime());
  EXPECT_FALSE(user.ValidSuperPassTime());
  EXPECT_LE(user.GetSuperPassRemainTime(), -60);
  user.UpdateTime(now - 90'000, now - 60);
  EXPECT_TRUE(user.ValidStandardTime()) << "the device's clock is wrong";

  user.InitWeeklyReward(true, true, {{1, ""}, {2, "Rowan"}});
  user.InitWeeklyRewardDataList({{1, 5}}, {{2, 6}}, 100, 10, 200, 20);
  EXPECT_EQ(user.GetRewardFirstRandomUser()->nickname, "Rowan");
  user.UpdateGetReward(true);
  EXPECT_FALSE(user.IsEnableGetWeeklyReward());
  EXPECT_EQ(user.weekly_reward_gold, 0);
  EXPECT_EQ(user.monthly_reward_gold, 200);
}
