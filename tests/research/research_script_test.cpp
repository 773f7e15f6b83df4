#include "research/research_script.h"
#include "data/player/ui_data_manager.h"
#include "data/player/user_data.h"
#include "data/player/user_record.h"
#include "game_test.h"
#include "rules/raid_bosses.h"

using namespace engine;

namespace {

struct ResearchScriptTest : GameTest {
  ResearchScriptTest() { UIDataManager::Instance()->Init(); }

  // Returns the row of a goal of this kind, with only these columns filled in.
  static std::string goal(int id, int kind, const std::map<int, std::string>& columns) {
    std::string row = std::to_string(id) + "," + std::to_string(kind) + ",0";
    for (int column = 3; column < 42; ++column)
      row += "," + (columns.contains(column) ? columns.at(column) : std::string("0"));
    return row + "\n";
  }
  bool load(const std::string& rows) {
    content->add("research", rows);
    return ResearchScript::INIT();
  }
  bool isMet(const std::map<int, std::string>& columns) {
    EXPECT_TRUE(load(goal(1, ResearchScript::HERO, columns)));
    return ResearchScript::GET(1)->isMeetCondition();
  }

  const Ref<UserData> user = UserData::Instance();
  const Ref<UserRecord> record = UserRecord::Instance();
};

}  // namespace

TEST_F(ResearchScriptTest, ConditionsNeedFeatsAndPayment) {
  enum {
    SYNC = 3,
    GOLD = 4,
    WORLD = 7,
    LEAGUE_KILL = 9,
    CHALLENGE = 18,
    LEAGUE = 19,
    BOSS = 20,
    SUMMON = 21,
    ROUND = 23,
    SPRAY = 24,
    SPRAY_COUNT = 25,
    ITEM_3 = 36,
    ITEM_3_COUNT = 37
  };
  struct Case {
    std::map<int, std::string> columns;
    std::function<void()> achieve;
  };
  const Case cases[] = {
      {{{SYNC, "5"}}, [&] { user->Exp = 60; }},
      {{{GOLD, "100"}}, [&] { user->Gold = 100; }},
      {{{WORLD, "10"}}, [&] { record->TotalWorld = 6, record->TotalWorldChallenge = 4; }},
      {{{LEAGUE_KILL, "1"}}, [&] { record->TotalLeagueKill = 1; }},
      {{{CHALLENGE, "103"}},
       [&] {
         for (int stage = 1; stage <= 10; ++stage) user->SetCompleteChallenge(stage, 3);
       }},
      {{{LEAGUE, "B"}}, [&] { record->TotalLeagueRank = 3; }},
      {{{BOSS, "9400"}, {SUMMON, "C"}}, [&] { record->SummondRankList[raidBoss::overdue] = 3; }},
      {{{ROUND, "30"}}, [&] { record->TotalDefenceRound = 30; }},
      {{{SPRAY, "3"}, {SPRAY_COUNT, "2"}}, [&] { user->IncSpray(3, 2); }},
      {{{ITEM_3, "5"}, {ITEM_3_COUNT, "1"}}, [&] { user->IncItem(5, 1); }},
  };
  EXPECT_TRUE(isMet({}));
  for (const auto& [columns, achieve] : cases) {
    EXPECT_FALSE(isMet(columns)) << "column " << columns.begin()->first;
    achieve();
    EXPECT_TRUE(isMet(columns)) << "column " << columns.begin()->first;
  }
}

TEST_F(ResearchScriptTest, HeroGoalCompletesModGoalRepeats) {
  ASSERT_TRUE(
      load(goal(7, ResearchScript::HERO, {}) + goal(2, ResearchScript::MOD, {}) + goal(5, ResearchScript::MOD, {})));
  record->AddResearch(7);
  record->AddResearch(2);
  EXPECT_FALSE(ResearchScript::GET(7)->isMeetCondition());
  EXPECT_TRUE(ResearchScript::GET(2)->isMeetCondition());
  ASSERT_EQ(ResearchScript::GET_LIST(ResearchScript::MOD).size(), 2u);
  EXPECT_EQ(ResearchScript::GET_LIST(ResearchScript::MOD)[0]->ID, 2);

  // The old table is cleared if the new one can't be read.
  EXPECT_FALSE(load(goal(2, ResearchScript::MOD, {}) + goal(2, ResearchScript::MOD, {})));
  EXPECT_TRUE(ResearchScript::GET_LIST(ResearchScript::MOD).empty());
}

TEST_F(ResearchScriptTest, SuperBallRewardIsLimited) {
  EXPECT_TRUE(load(goal(1, ResearchScript::ETC, {{39, "10"}})));
  EXPECT_FALSE(load(goal(1, ResearchScript::ETC, {{39, "11"}})));
}
