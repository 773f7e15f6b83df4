#include "data/player/fellowship_info.h"
#include "engine/data/json.h"
#include "player_test.h"
#include "rules/raid_bosses.h"

using namespace engine;

namespace {

using UserRecordTest = PlayerTest;

}  // namespace

TEST_F(UserRecordTest, StatisticsAreSetAtLogin) {
  RecordInfo info;
  ASSERT_FALSE(fromJson(R"({"t_w": 12, "t_q_d": 3, "d_d_p": 7, "s_hp": "1500,300,300", "t_s_r_9410": 4, "a_c_c": 2,
                            "t_s_r": [{"id": 9400, "rank": [1]}]})",
                        info));
  SchoolInfo school;
  ASSERT_FALSE(fromJson(R"({"o_f": 5, "h_c": [1, 4], "e_h": 6})", school));
  ExpInfo exp;
  ASSERT_FALSE(fromJson(R"({"w_n_w": 8, "m": 9})", exp));
  record.Init(info, exp, {1, 1, 5}, FellowshipInfo(), {1}, school);
  EXPECT_EQ(record.TotalWorld, 12);
  EXPECT_EQ(record.TotalConquestDeath, 3);
  EXPECT_EQ(record.GetSummonCoreHP(), 1500);
  EXPECT_EQ(record.OverclockFail, 5);
  EXPECT_EQ(record.HistoryExplorationCount, 6);
  EXPECT_EQ(record.ExpWorldWin, 8);
  EXPECT_EQ(record.ExpMission, 9);
  EXPECT_TRUE(record.IsGetHero(4) && record.IsCompleteResearch(5) && record.IsClickSchoolStart());

  EXPECT_EQ(record.DailySummonTotalMAX, 7);
  EXPECT_EQ(record.GetCanCountDailyDefence(), 0);
  EXPECT_TRUE(record.IsMaxDailyDefence());

  EXPECT_TRUE(record.IsClearSummonRank(raidBoss::rubout, "B"));
  EXPECT_FALSE(record.IsClearSummonRank(raidBoss::rubout, "A"));
  EXPECT_TRUE(record.IsClearSummonRank(raidBoss::overdue, "x"));
  EXPECT_FALSE(record.IsClearSummonRank(1, 0)) << "no such boss";
}

TEST_F(UserRecordTest, LeagueGradeFollowsWinPoints) {
  struct {
    int points;
    const char* grade;
  } const cases[] = {{29, "E"}, {30, "D"}, {149, "C"}, {150, "B"}, {999, "A"}, {1000, "S"}};
  for (const auto& [points, grade] : cases) EXPECT_EQ(UserRecord::LEAGUE_GRADE(points), grade);
  EXPECT_EQ(UserRecord::LEAGUE_GRADE_XS(0), Resources::Load<Sprite>("league/league_main_e"));
  EXPECT_TRUE(UserRecord::LEAGUE_GRADE_XL(1000));
  EXPECT_EQ(UserRecord::GetLeagueRankToInt("s"), -1);
  record.UpdateLeague(1, 120, 0, 0);
  record.TotalLeagueRank = 1;
  record.UpdateResearchClearLeague();
  EXPECT_EQ(record.TotalLeagueRank, 2);
  record.UpdateLeague(1, 10, 0, 0);
  record.UpdateResearchClearLeague();
  EXPECT_TRUE(record.IsClearLeagueRank("C"));
}

TEST_F(UserRecordTest, MissionProgressFollowsCounts) {
  loadTables();
  int told = 0;
  UserRecord::UpdateMissionAction = [&] { ++told; };
  record.UpdateMission(1, 3, 0, 8, 0, 3, -1, 1);
  UserRecord::UpdateMissionAction = nullptr;
  EXPECT_EQ(told, 1);
  EXPECT_FALSE(record.IsCompletedMission(0));
  EXPECT_TRUE(record.IsCompletedMission(1));
  EXPECT_FALSE(record.IsCompletedMission(2));

  user.Ball = MissionScript::GET(1)->Goal;
  EXPECT_TRUE(record.IsMissionReward(0));
  EXPECT_FALSE(record.IsMissionReward(1));
  record.SetDailyWorld(9, MissionScript::GET(3)->Goal);
  EXPECT_TRUE(record.IsMissionReward(1));
  EXPECT_EQ(record.GetMissionValue(2), -1);
  EXPECT_FALSE(record.IsMissionReward(2));
}

TEST_F(UserRecordTest, WeeklyMissionIsReportedOnce) {
  loadTables();
  const auto script = WorldMissionScript::GET_LIST().front();
  EXPECT_EQ(record.GetCompleteWorldMissionNPC(5, 99), WorldMissionScript::NONE) << "before the day's first update";
  record.SetWorldMission({{script->id, script->count - 1, false}});
  EXPECT_EQ(record.GetCompleteWorldMissionNPC(0, script->count - 1), WorldMissionScript::NONE);
  EXPECT_EQ(record.GetCompleteWorldMissionNPC(0, script->count), script->npc);
  record.UpdateWorldMission({script->id, script->count, false});
  EXPECT_EQ(record.GetCompleteWorldMissionNPC(0, script->count + 1), WorldMissionScript::NONE);
  record.UpdateWorldMissionReward(script->id);
  EXPECT_TRUE(record.GetWorldMission(0).r);
}

TEST_F(UserRecordTest, ExplorationsAreCountedByRace) {
  record.UpdateExplorationCount(Unit::RACE::ALL);
  record.UpdateExplorationCount(Unit::RACE::MYTHOLOGY);
  EXPECT_EQ(record.TotalExplorationCount, 2);
  EXPECT_EQ(record.MythologyExplorationCount, 1);
  EXPECT_EQ(record.HistoryExplorationCount + record.LiteratureExplorationCount, 0);
}
