#include "core/ui/zq_color.h"
#include "data/player/user_record.h"
#include "data/tables/stage_data_script.h"
#include "engine/ui/list.h"
#include "engine/ui/text.h"
#include "modes/campaign/drops/drop_item_popup_manager.h"
#include "modes/campaign/drops/environment_popup_manager.h"
#include "rules/drop_chances.h"
#include "rules/raid_bosses.h"
#include "server/rewards.h"
#include "world_map_test.h"

using namespace engine;

namespace {

using DropsTest = WorldMapTest;

std::string chancesOf(const DropRows& rows, DropRow::DROP_TYPE type) {
  std::string text;
  for (const DropRow& row : rows)
    if (row.type == type) text += (text.empty() ? "" : " ") + row.chanceText();
  return text;
}

constexpr int legendary = 4;  // id of the only legendary skin in super balls

int timesIn(const Goods& goods, const DropRow& row) {
  if (row.type == DropRow::HERO) return int(goods.hero.size());
  if (row.type == DropRow::SKIN) return int(std::ranges::count_if(goods.skin, [](int id) { return id != legendary; }));
  if (row.type == DropRow::LEGEND_SKIN) return int(std::ranges::count(goods.skin, legendary));
  const auto& ids = row.type == DropRow::MOD ? goods.mod : row.type == DropRow::ITEM ? goods.item : goods.spray;
  return int(std::ranges::count(ids, row.id));
}

}  // namespace

TEST_F(DropsTest, ListsShareChances) {
  const StageDataScript& stage = *StageDataScript::GET(1);
  const std::tuple<DropRows, DropRow::DROP_TYPE, const char*> cases[] = {
      {worldDrops(stage, 0), DropRow::SPRAY, "1%"},
      {worldDrops(stage, 0), DropRow::MOD, "0.5%"},
      {worldDrops(stage, 3), DropRow::MOD, "0.075% 0.075% 0.075%"},
      {worldDrops(stage, 9), DropRow::ITEM, "0.098%"},
      {leagueDrops(), DropRow::ITEM, "0.15% 0.15%"},
      {summonDrops(raidBoss::overdue, 6), DropRow::MOD, "5% 5%"},
      {summonDrops(raidBoss::overdue, 0), DropRow::MOD, "? ?"},
      {defenceDrops(56), DropRow::MOD, "0.05% 0.05% 0.05% 0.05% ? ?"},
      {defenceDrops(11), DropRow::MOD, "0.02% 0.02% ? ? ? ?"},
      {defenceDrops(101), DropRow::MOD, "? ? ? ? ? ?"},
      {superBallDrops({.legendarySkin = false}), DropRow::SKIN, "3%"},
      {superBallDrops({}), DropRow::RANK_ITEM, "0.52% 2.964% 1.325% 0.26% 0.104% 0.026% 0.001% 0.001% 0.001%"},
  };
  for (const auto& [rows, type, chances] : cases) EXPECT_EQ(chancesOf(rows, type), chances);
}

TEST_F(DropsTest, ServerDrawsMatchPopups) {
  constexpr int draws = 20'000;
  Dice dice(3);
  const rewards::Luck luck{game->tables, dice};
  const PlayerState nobody;
  PlayerState everybody;  // owns all heroes; otherwise the next super ball would be sure to contain one
  for (const int hero : game->tables.heroes) everybody.hero_info.push_back({.id = hero});
  everybody.open_ball_super = drop_chances::guaranteedHeroBall - 1;
  const StageDataScript& stage = *StageDataScript::GET(2);
  const std::pair<DropRows, std::function<Goods()>> places[] = {
      {worldDrops(stage, 0), [&] { return rewards::stageBattle(luck, stage, 0, true); }},
      {worldDrops(stage, 9), [&] { return rewards::stageBattle(luck, stage, 9, true); }},
      {leagueDrops(), [&] { return rewards::leagueBox(luck, 0); }},
      {summonDrops(raidBoss::overdue, 6), [&] { return rewards::summonBattle(luck, raidBoss::overdue, 6, true); }},
      {defenceDrops(96), [&] { return rewards::defenceRound(luck, 96); }},
      {superBallDrops({}), [&] { return rewards::superBall(luck, nobody); }},
      {superBallDrops({.hero = false}), [&] { return rewards::superBall(luck, everybody); }},
  };
  for (const auto& [rows, draw] : places) {
    std::vector<int> times(rows.size());
    for (int i = 0; i < draws; ++i) {
      const Goods goods = draw();
      for (std::size_t row = 0; row < rows.size(); ++row) times[row] += timesIn(goods, rows[row]);
    }
    for (std::size_t row = 0; row < rows.size(); ++row) {
      if (rows[row].type == DropRow::RANK_ITEM) continue;
      const double expected = draws * rows[row].dropRate;
      EXPECT_NEAR(times[row], expected, 4 * std::sqrt(expected))
          << "type " << rows[row].type << ", id " << rows[row].id;
    }
  }
}

TEST_F(DropsTest, ChallengePaysAtLeastStageGold) {
  Dice dice(3);
  const rewards::Luck luck{game->tables, dice};
  for (const StageDataScript& stage : game->tables.stages)
    for (int level = 1; level <= StageDataScript::CHALLENGE_MAX; ++level)
      for (const bool isFirst : {true, false})
        EXPECT_GE(5 * rewards::stageBattle(luck, stage, level, true, isFirst).gold,
                  4 * rewards::stageBattle(luck, stage, 0, true).gold)  // the amount varies by a fifth
            << "stage " << stage.ID << ", level " << level;
}

TEST_F(DropsTest, PopupsFollowSelectedStage) {
  open(3, [](PlayerState& account) { account.stage(2).stage_now += 3; });
  world().OnClickStageId(2);
  wait();
  go("EnvPanel");
  const EnvironmentPopupManager& weather = *findFirst<EnvironmentPopupManager>();
  for (std::size_t i = 0; i < weather.challengeValues.size(); ++i)
    EXPECT_EQ(weather.challengeValues[i]->color() == ZQColor::GetColor(ZQColor::NORMAL), i == 2);
  back();

  go("DropItemButton");
  go("UpgradeButton");
  EXPECT_NE(textAt("Titles/Subject").find("104%"), std::string::npos);
  go("Tabs/Next");
  EXPECT_TRUE(textAt("Titles/Subject").ends_with(StageDataScript::GET(3)->Name));
  go("StageInfo/Head/Close");
  go("Stages/Stage6");
  EXPECT_TRUE(textAt("Titles/Subject").ends_with(StageDataScript::GET(6)->Name));
  go("LineupButton");
  EXPECT_FALSE(DropItemPopupManager::isShown());
}

TEST_F(DropsTest, SuperBallPiecesAndWeatherAreShown) {
  open(0, [](PlayerState& account) { account.open_ball_super = 15; });
  DropItemPopupManager::SetBallSuperDropPopup();
  wait();
  look("drops-super-ball");
  EXPECT_EQ(textAt("PieceGaugeText"), "50%");
  EXPECT_TRUE(isShown("Piece2"));
  const List& rows = *findFirst<DropItemPopupManager>()->Rows;
  const int before = rows.rowCount();
  for (const int skin : {1, 2, 4, 5, 6}) UserData::Instance()->AddSkin(skin);
  DropItemPopupManager::SetBallSuperDropPopup();
  EXPECT_EQ(rows.rowCount(), before - 2) << "no skin is promised to who owns them all";
  DropItemPopupManager::SetDefenceDropPopup();
  EXPECT_FALSE(isShown("SuperballPanel"));

  EnvironmentPopupManager::SetEnvironmentPopup(EnvironmentPopupManager::DEFENCE);
  wait();
  look("weather-defence");
  EnvironmentPopupManager::SetEnvironmentPopup(EnvironmentPopupManager::SUMMON);
  wait();
  look("weather-summon");
  back();
  UserRecord::Instance()->SummonID = 0;
  EnvironmentPopupManager::SetSummonPopup();
  EXPECT_FALSE(isShown("EnvironmentPopup"));
}
