/*
 * Checks the server's rewards against the game's tables, with dice that start from a fixed seed,
 * so that a run can be repeated draw for draw. Rewards come back as Goods, whose ids one test
 * gathers in a Treasure over many draws and then compares with the tables through missingIn.
 * Another test compares single payouts with each other, and the last one makes sure that the
 * rewards of a battle fit into the battle history. Within a test the draws share one set of dice,
 * so adding or moving a draw changes the later ones.
 */
#include <gtest/gtest.h>

#include "data/records/record_manager.h"
#include "data/tables/item_script.h"
#include "data/tables/mod_script.h"
#include "data/tables/skin_script.h"
#include "data/tables/spray_script.h"
#include "data/tables/stage_data_script.h"
#include "data/tables/summon_script.h"
#include "engine/base/files.h"
#include "engine/data/packages.h"
#include "login/player_state.h"
#include "research/research_script.h"
#include "rewards/banner_script.h"
#include "rewards/history/record_view.h"
#include "server/dice.h"
#include "server/game_tables.h"
#include "server/rewards.h"

using namespace engine;

namespace {

using Ids = std::set<int>;

struct Treasure {
  Ids mods, items, sprays, skins, heroes, banners;

  void add(const Goods& goods) {
    mods.insert(goods.mod.begin(), goods.mod.end());
    items.insert(goods.item.begin(), goods.item.end());
    sprays.insert(goods.spray.begin(), goods.spray.end());
    skins.insert(goods.skin.begin(), goods.skin.end());
    heroes.insert(goods.hero.begin(), goods.hero.end());
    banners.insert(goods.banner.begin(), goods.banner.end());
  }
};

template <class Row>
std::vector<int> missingIn(const Ids& had, const Rows<Row>& rows) {
  // The ids are returned instead of a yes or no, so that a failed comparison with the empty vector
  // prints what can't be obtained.
  std::vector<int> missing;
  for (const Row& row : rows)
    if (!had.contains(row.ID)) missing.push_back(row.ID);
  return missing;
}

// luck is built from the two fields above it, and C++ initialises members in the order of their
// declaration, so it must stay last.
struct RewardsTest : testing::Test {
  const GameTables tables{*folderSource((folders().content / "packages" / "tables").string())};
  Dice dice{1};
  const rewards::Luck luck{tables, dice};
};

}  // namespace

// Draws the rewards of battles at low levels and of boxes, and adds those of research and the items that can be made
// by combining. Together they must include every thing in the tables.
TEST_F(RewardsTest, EveryThingIsObtainable) {
  const PlayerState nobody;
  Treasure had;
  const std::vector<std::function<Goods()>> places{
      [&] { return rewards::stageBattle(luck, tables.stages.at(std::size_t(dice.between(0, 14))), 0, true); },
      [&] { return rewards::stageBattle(luck, tables.stages.at(std::size_t(dice.between(0, 14))), 1, true); },
      [&] { return rewards::leagueBox(luck, 100); },
      [&] { return rewards::defenceRound(luck, 20); },
      [&] { return rewards::summonBattle(luck, tables.summons.at(std::size_t(dice.between(0, 4))).id, 2, true); },
      [&] { return rewards::ball(luck); },
      [&] { return rewards::superBall(luck, nobody); }};
  // Seven places with 40,000 draws each make 280,000. The number must be large enough for the
  // rarest thing to turn up with this seed.
  for (const auto& draw : places)
    for (int i = 0; i < 40'000; ++i) had.add(draw());
  // This must run before the rewards of research are added: it demands that luck gives precisely
  // the skins whose SpecialDrop is 0, while the check at the end also counts skins from research.
  for (const SkinScript& skin : tables.skins) EXPECT_EQ(had.skins.contains(skin.ID), skin.SpecialDrop == 0) << skin.ID;
  for (const ResearchScript& goal : tables.research) had.add(goal.reward());
  had.banners.insert(nobody.banner);

  // Four legendary items make one of the next grade.
  const auto isLegend = [](int grade) {
    return [grade](const ItemScript& item) { return item.Rank == UIDefine::LEGENDARY && item.Grade == grade; };
  };
  const auto isHad = [&](const ItemScript& item) { return had.items.contains(item.ID); };
  // Climbs grade by grade: a legendary item of grade 1 among the drops adds those of grade 2,
  // these add grade 3, and so on, until a grade has no legendary item that was obtained. If grade
  // 1 is missing, the loop ends at once, even if a higher grade has dropped.
  for (int grade = 1; std::ranges::any_of(tables.items | std::views::filter(isLegend(grade)), isHad); ++grade)
    for (const ItemScript& item : tables.items | std::views::filter(isLegend(grade + 1))) had.items.insert(item.ID);

  EXPECT_EQ(missingIn(had.mods, tables.mods), std::vector<int>());
  EXPECT_EQ(missingIn(had.items, tables.items), std::vector<int>());
  EXPECT_EQ(missingIn(had.sprays, tables.sprays), std::vector<int>());
  EXPECT_EQ(missingIn(had.skins, tables.skins), std::vector<int>());
  EXPECT_EQ(missingIn(had.banners, tables.banners), std::vector<int>());
  for (const int hero : tables.heroes) EXPECT_TRUE(had.heroes.contains(hero)) << hero;
}

TEST_F(RewardsTest, PayoutsFollowDeeds) {
  EXPECT_GT(rewards::leaguePoints(100, 150, true), rewards::leaguePoints(150, 100, true)) << "a stronger opponent";
  EXPECT_EQ(rewards::leaguePoints(3, 0, false), -3) << "there are no points below 0";
  EXPECT_LT(5 * rewards::leagueBattle(luck, 100, false).gold, rewards::leagueBattle(luck, 100, true).gold);
  EXPECT_EQ(rewards::conquest(luck, {.stars = 1, .stages = 16}).gold,
            rewards::conquest(luck, {.stars = 1, .stages = 1}).gold)
      << "the party's result pays those who have a share in it";
  EXPECT_TRUE(rewards::exploration(luck, 1).mod.empty()) << "only long ones have rare finds";
}

TEST_F(RewardsTest, BattleRewardsFitIntoHistory) {
  // The largest of 4,000 rewards counts, as a single one that is too long would not fit into a
  // record.
  std::size_t most = 0;
  for (int i = 0; i < 1000; ++i)
    for (const Goods& goods :
         {rewards::stageBattle(luck, tables.stages.at(14), 1, true), rewards::leagueBattle(luck, 100, true),
          rewards::defenceRound(luck, 20), rewards::summonBattle(luck, tables.summons.at(0).id, 2, true)})
      most = std::max(most, RecordManager::CREATE_GET_INFO({}, goods, {}, "").itemInfo.size());
  EXPECT_LE(most, Record::ITEM_MAX_COUNT);
}
