#include "rewards/result/result_rules.h"

#include "battle/battle_test.h"
#include "community/book/book_view.h"
#include "data/player/hero_data.h"
#include "data/player/user_data.h"
#include "data/player/user_record.h"
#include "data/tables/item_script.h"
#include "data/tables/summon_script.h"
#include "modes/war_island/defence/defence_manager.h"
#include "rewards/result/result_ui_data.h"
#include "rewards/result/result_ui_reward_detail.h"

using namespace engine;
using namespace result_rules;

namespace {

// Mods by rank, and items of the heroes Maren and Tobin.
constexpr int plain = 101, rare = 201, legendary = 301, super = 401;
constexpr int marensPlain = 1, marensRare = 101, marensLegendary = 201, tobinsLegendary = 202;

struct ResultRulesTest : BattleTest {
  ResultUIData record;
};

}  // namespace

TEST_F(ResultRulesTest, RecordNamesBattleAndPositionInRun) {
  master->SelectedStageID = 2;
  record.initStage();
  EXPECT_EQ(record.title, "Battle 1 [World] " + StageDataScript::GET(2)->Name);

  LineupManager::Instance()->SetEnemyLineup(LineupManager::ENEMY::LEAGUE, "Ash {0}", {}, 0, "");
  record.initLeague();
  EXPECT_EQ(record.title, "Battle 1 [League] VS Ash {0}");

  const TableRow<StageUnitScript> boss = StageUnitScript::GET(SummonScript::GET_KEY_ALL().front());
  UserRecord::Instance()->UpdateSummon(boss->id, 1, 2, "");
  record.initSummon(int(boss->GetSuperMonsterHP(2) * 0.407f));
  EXPECT_EQ(record.title, "Battle 1 [Summoning] VS " + boss->name + " 41%");

  record.initConquest();
  EXPECT_EQ(record.repeatCount, 0);
}

TEST_F(ResultRulesTest, PointsShowPlaceOnlyInRankings) {
  record.initStage();
  record.AddPoint(1'234'567, 1000);
  EXPECT_EQ(record.GetPointString(), "1,234K pts");
  master->IsChallenge = true;
  EXPECT_EQ(record.GetPointString(), "1,234K pts\nNo. 999+");
  record.AddPoint(5000, 999);
  EXPECT_EQ(record.GetPointString(), "5,000 pts\nNo. 999");
  record.initFriendly();
  EXPECT_EQ(record.GetPointString(), "5,000 pts");

  record.AddMyTopPoint(7000, 3);
  record.AddLeague(12, 1100, 8);
  EXPECT_EQ(record.GetMyRankingString(), "Your best: 7,000 pts, No. 3");
  EXPECT_EQ(record.GetMyLeagueRankingString(), "Your standing: 1,100 pts, No. 8");
}

TEST_F(ResultRulesTest, LeagueListHasFiveNamesAndGradeUpNeedsRise) {
  record.AddLeagueTopRankingList({{}, {9, 8, 7, 6, 5, 4}, {"a", "b", "c", "d", "e", "f"}});
  EXPECT_EQ(record.top_league_ranking_list.size(), 5u);
  record.AddLeagueTopRankingList({{}, {9, 8}, {"a", "b", "c"}});
  EXPECT_EQ(record.GetLeagueTopRankingString(2), "8 pts");
  EXPECT_EQ(record.GetLeagueTopRankingString(3), "");

  for (const auto& [before, after, isUp] : {std::tuple{95, 100, false}, {80, 95, true}, {100, 80, false}}) {
    record.AddLeagueWinPoint(before, after);
    EXPECT_EQ(record.isLeagueGradeUp(), isUp) << before << " to " << after;
  }
}

TEST_F(ResultRulesTest, DefenceTimeOmitsLeadingZeros) {
  for (const auto& [time, text] : std::map<int, std::string>{
           {0, ""}, {59, "59 s"}, {60, "1 min 0 s"}, {125, "2 min 5 s"}, {3600, "1 h 0 min 0 s"}})
    EXPECT_EQ(GetDefenceTime(time), "Time: " + text);
}

TEST_F(ResultRulesTest, BadgeTiesGoToEarlierHero) {
  const Deeds heroes[] = {{.dealt = 5, .accuracy = 90}, {.dealt = 9, .taken = 1}, {.dealt = 9, .evasion = 0.5f}};
  std::map<std::string, std::size_t> winners;
  for (const Badge& badge : badgesOf(heroes)) winners[badge.key] = badge.hero;
  const decltype(winners) expected{
      {"BEST_ATTACK", 1}, {"BEST_DEFENCE", 1}, {"BEST_SKILL_USE", 0}, {"BEST_ACCURACY", 0}, {"BEST_EVADE", 2}};
  EXPECT_EQ(winners, expected);
}

TEST_F(ResultRulesTest, BookOpensLineupsOfSameBattle) {
  master->SelectedStageID = 2;
  UserData::Instance()->SetStageNow(2, StageDataScript::GET(2)->progressAt(3));
  UserRecord::Instance()->UpdateSummon(SummonScript::GET_KEY_ALL().at(1), 1, 3, "");
  DefenceManager::Instance()->round = 20;
  record.league_grade = "B";

  using Kind = BookAnalyticsView::Kind;
  for (const auto& [scene, kind, first, second] : {std::tuple{GameMaster::STAGE, Kind::World, 1, 3},
                                                   {GameMaster::LEAGUE, Kind::League, 3, 0},
                                                   {GameMaster::WARISLAND_SUMMON, Kind::Summon, 1, 2},
                                                   {GameMaster::WARISLAND_DEFENCE, Kind::Defence, 1, 0}}) {
    record.kind = scene;
    EXPECT_EQ(bookPage(record), BookView::BuildInitData(kind, BookAnalyticsView::Category::Lineup, first, second));
  }
}

TEST_F(ResultRulesTest, ModFillsEmptySlotOrReplacesWeakest) {
  const struct {
    int tech;
    std::array<int, HeroData::MOD_MAX> carried;
    int mod, slot;
  } cases[] = {
      {0, {}, plain, 0},
      {9, {plain}, plain, -1},
      {10, {plain}, legendary, 1},
      {25, {rare, legendary, plain}, legendary, 2},
      {25, {rare, rare, rare}, rare, -1},
      {40, {rare, rare, rare, rare}, super, 4},
      {40, {}, 9999, -1},
  };
  HeroData hero(1, 1, 0);
  for (const auto& test : cases) {
    hero.Tech = test.tech;
    hero.ModID = test.carried;
    EXPECT_EQ(ResultUIRewardDetail::GetEquipModSlot(hero, test.mod), test.slot) << &test - cases;
    EXPECT_EQ(ResultUIRewardDetail::IsEquipMod(hero, test.mod), test.slot >= 0) << &test - cases;
  }
  hero.ModID = {super};
  EXPECT_FALSE(ResultUIRewardDetail::IsEquipMod(hero, super + 1));
}

TEST_F(ResultRulesTest, ItemUpgradesLowerRankOfSameKind) {
  HeroData maren(1, 1, 0);
  maren.Item = ItemScript::GET(marensRare);
  EXPECT_TRUE(ResultUIRewardDetail::IsEquipItem(maren, marensLegendary));
  for (const int other : {marensPlain, marensRare, tobinsLegendary, 9999})
    EXPECT_FALSE(ResultUIRewardDetail::IsEquipItem(maren, other)) << other;
  maren.Item = nullptr;
  EXPECT_FALSE(ResultUIRewardDetail::IsEquipItem(maren, marensLegendary));
}
