#include "data/player/hero_requests.h"
#include "data/player/lineup_requests.h"
#include "heroes/hero/build_request.h"
#include "heroes/hero/hero_upgrade_script.h"
#include "lobby/lobby_requests.h"
#include "play_test.h"
#include "research/research_requests.h"
#include "research/research_script.h"
#include "rules/errors.h"
#include "server/account.h"
#include "server/calendar.h"
#include "server/community/statistics.h"
#include "shop/shop_requests.h"

using namespace engine;
using HeroRequestTest = PlayTest;
using ShopRequestTest = PlayTest;

namespace {
constexpr auto world = LineupManager::WORLD;
void makeRich(Account& account) { account.gold = account.chip = 5'000'000; }
}  // namespace

TEST_F(HeroRequestTest, UpgradeCostsAndLimits) {
  logIn();
  const int gold = user.Gold;
  HeroData::GET(1)->RequestUpgrade(6, 2, [](bool) {});
  awaitReplies();
  EXPECT_EQ(HeroData::GET(1)->Rank, 6);
  EXPECT_EQ(user.Gold, gold - HeroUpgradeScript::GOODS_FOR_RANK(3, 6));
  EXPECT_TRUE(refuses<HeroUpgrade>(Error::NotEnoughGold, 1, 40, 2));
  EXPECT_TRUE(refuses<HeroUpgrade>(Error::NotEnoughChips, 1, 6, 40));
  EXPECT_TRUE(refuses<HeroUpgrade>(Error::BadRequest, 1, 5, 3));
  EXPECT_TRUE(refuses<HeroUpgrade>(Error::Locked, 1, 51, 2));
  EXPECT_TRUE(refuses<HeroUpgrade>(Error::HeroNotOwned, 11, 1, 1));
  EXPECT_TRUE(refuses<HeroOverclock>(Error::Locked, 1, 7, 2));
  EXPECT_TRUE(refuses<HeroChangeSkill>(Error::Locked, 1, 1));
  expectAccountsMatch();
}

TEST_F(HeroRequestTest, FailedOverclockStillCosts) {
  logIn("Rowan", [](Account& account) { makeRich(account), account.hero(1).r = 70, account.hero(1).t = 100; });
  for (int i = 0; i < 20; ++i) {
    HttpAgent::TIME_CHECK_CLEAR<HeroOverclock>();
    HeroData::GET(1)->RequestOverclock(HeroData::GET(1)->Rank + 1, 100, [](bool) {});
    awaitReplies();
  }
  const int failures = stored().school_record_info.OverclockFail;
  EXPECT_TRUE(failures > 0 && failures < 20);
  EXPECT_EQ(stored().findHero(1)->r, 90 - failures);
  EXPECT_TRUE(refuses<HeroOverclock>(Error::BadRequest, 1, 99, 100));
  EXPECT_TRUE(refuses<HeroOverclock>(Error::Locked, 1, 90 - failures, 101));
  EXPECT_EQ(ask<HeroChangeSkill>(1, 1).skill_ix, 1);
  expectAccountsMatch();
}

TEST_F(HeroRequestTest, EquippingKeepsLastSuperMod) {
  logIn("Rowan", [this](Account& account) {
    makeRich(account);
    account.gain(Goods().AddMod(101).AddMod(401, 2).AddItem({101, 102}).AddSpray(3).AddSkin(1), game->tables);
    account.hero(1).t = 40;
    account.hero(2).t = 39;
  });
  EXPECT_TRUE(refuses<ModEquip>(Error::Locked, 2, 4, 101));
  EXPECT_TRUE(refuses<ModEquip>(Error::BadRequest, 1, 5, 101));
  EXPECT_TRUE(refuses<ModEquip>(Error::BadRequest, 1, -1, 101));
  EXPECT_EQ(ask<ModEquip>(1, 4, 101).mod_count, 0);
  EXPECT_TRUE(refuses<ModEquip>(Error::NotOwned, 2, 0, 101));
  EXPECT_EQ(ask<ModEquip>(1, 0, 401).c_gold, 0);
  EXPECT_TRUE(refuses<ModEquip>(Error::NoRoom, 1, 1, 401));
  const ModEquip last = ask<ModEquip>(2, 0, 401);
  EXPECT_TRUE(last.mod_count == 1 && last.c_gold > 0);

  EXPECT_TRUE(refuses<ItemEquip>(Error::BadRequest, 1, 102)) << "another hero's kind";
  EXPECT_TRUE(refuses<HeroEquipSkin>(Error::BadRequest, 2, 1));
  ask<ItemEquip>(1, 101);
  ask<HeroEquipSkin>(1, 1);
  ask<HeroEquipSpray>(1, 3);
  EXPECT_TRUE(refuses<HeroEquipSpray>(Error::NotOwned, 2, 3));
  EXPECT_TRUE(ask<HeroEquipSpray>(2, 0).IsSucceed());
  expectAccountsMatch();
  EXPECT_EQ(toJson(*stored().findHero(1)),
            R"({"id":1,"skin":1,"spray":3,"r":3,"t":40,"s":0,"i":101,"m0":401,"m1":0,"m2":0,"m3":0,"m4":101})");
}

TEST_F(HeroRequestTest, BuildIsEquippedWholeOrNotAtAll) {
  logIn("Rowan", [this](Account& account) {
    makeRich(account);
    account.gain(Goods().AddMod(101, 2).AddMod(401, 2).AddItem(101), game->tables);
    account.hero(1).t = 40;
    account.hero(1).m4 = 402;
  });
  using Mods = HeroEquipBuild::Mods;
  const std::string before = storedText();
  EXPECT_TRUE(refuses<HeroEquipBuild>(Error::NoRoom, 1, 101, Mods{101, 401}));
  EXPECT_TRUE(refuses<HeroEquipBuild>(Error::NotOwned, 1, 101, Mods{101, 101, 101}));
  EXPECT_TRUE(refuses<HeroEquipBuild>(Error::BadRequest, 1, 102, Mods{101})) << "another hero's kind";
  EXPECT_EQ(storedText(), before);

  EXPECT_EQ(ask<HeroEquipBuild>(1, 101, Mods{101, 401, 0, 0, 101}).c_gold, 0);
  EXPECT_GT(ask<HeroEquipBuild>(2, stored().findHero(2)->i, Mods{401}).c_gold, 0) << "the last copy stays";
  expectAccountsMatch();
  const HeroInfo& hero = *stored().findHero(1);
  EXPECT_EQ(std::tuple(hero.i, hero.m0, hero.m1, hero.m2, hero.m4), std::tuple(101, 101, 401, 0, 101));
}

TEST_F(HeroRequestTest, LineupsAreCheckedAndSaved) {
  logIn("Rowan", [](Account& account) { account.exp = 10; });
  EXPECT_TRUE(refuses<HeroSetLineup>(Error::HeroNotOwned, world, "1,2,3,7,11", "0,0,0"));
  for (const char* const lineup : {"1,1,3,7,5", "1,2,3", "1,2,x,7,5", ""})
    EXPECT_TRUE(refuses<HeroSetLineup>(Error::BadRequest, world, lineup, "0,0,0")) << lineup;
  EXPECT_TRUE(refuses<HeroSetFormation>(Error::BadRequest, LineupManager::MAX, 0));
  EXPECT_TRUE(refuses<HeroSetFormation>(Error::Locked, world, 2));
  EXPECT_EQ(ask<HeroSetLineup>(world, "7,0,2,5,1", "1,2,3").chain_attack, "0,0,0") << "3 has left";
  ask<HeroSetFormation>(world, 1);

  ChainAttack sets;
  for (int kind = 0; kind < LineupManager::MAX; ++kind) sets.of(LineupManager::KIND(kind)) = "1,2,0";
  ask<HeroSetAllChainAttack>(sets);
  ask<HeroSetChainAttack>(world, "7,5,0");
  const LineupManager& lineups = *LineupManager::Instance();
  EXPECT_EQ(lineups.GetChainAttack(LineupManager::CONQUEST), "1,2,0");
  EXPECT_EQ(lineups.GetChainAttack(world), "7,5,0");

  logIn();
  EXPECT_EQ(lineups.GetLineupIndex(world, 1), 4);
  EXPECT_EQ(lineups.GetFormation(world), 1);
  EXPECT_EQ(lineups.GetChainAttack(world), "7,5,0");
}

TEST_F(HeroRequestTest, ExplorationKeepsHeroAway) {
  logIn("Rowan", [this](Account& account) {
    makeRich(account);
    for (const int hero : {9, 10, 11, 12}) account.gain(Goods().AddHero(hero), game->tables);
    for (int kind = 0; kind < LineupManager::MAX; ++kind) account.lineup(LineupManager::KIND(kind)) = {1, 2, 3, 7, 5};
  });
  EXPECT_TRUE(refuses<HeroExplorationStart>(Error::HeroBusy, 1, 1));
  const HeroExplorationStart left = ask<HeroExplorationStart>(9, 2);
  EXPECT_EQ(std::stod(left.exploration_time), Date(now).toUnix() + 8 * 3600);
  EXPECT_EQ(8 * ask<HeroExplorationStart>(10, 1).c_gold, left.c_gold);
  ask<HeroExplorationStart>(11, 1);
  EXPECT_TRUE(refuses<HeroExplorationStart>(Error::NoRoom, 12, 1)) << "three of a race";
  EXPECT_TRUE(refuses<HeroSetLineup>(Error::HeroBusy, world, "1,2,3,7,9", "0,0,0"));
  EXPECT_EQ(ask<HeroExplorationStart>(10, 0).number, 2);
  expectAccountsMatch();

  EXPECT_TRUE(refuses<HeroExplorationEnd>(Error::NotReached, left.number));
  EXPECT_TRUE(refuses<HeroExplorationEnd>(Error::BadRequest, 10));
  now = now + std::chrono::hours(8);
  const HeroExplorationEnd home = ask<HeroExplorationEnd>(left.number);
  EXPECT_EQ(home.r_chip.size() + home.r_mod.size() + home.r_item.size() + home.r_spray.size(), 3u);
  EXPECT_TRUE(refuses<HeroExplorationEnd>(Error::NotFound, left.number));
}

TEST_F(HeroRequestTest, HeroesAreRankedByTheirWins) {
  logIn("Rowan", [](Account& account) { account.tallies.push_back({7, LineupManager::WORLD, 90'000, 90'000}); });
  const std::int64_t before = battlesByHero(*game)->at(LineupManager::WORLD).at(7).wins;
  EXPECT_GT(before, 90'000) << "the rivals have fought too";
  win(1);
  ask<HeroSetLineup>(world, "7,0,0,0,0", "0,0,0");
  win(1);
  int shown = 0;
  HeroRecord::Request([&] { ++shown; });
  awaitReplies();
  HeroRecord::Request([&] { ++shown; });
  EXPECT_EQ(shown, 2) << "the second time at once";
  EXPECT_EQ(HeroData::GET(7)->WorldWinFromServer, before + 2);
  EXPECT_EQ(HeroData::GET(7)->WorldRankFromServer, 1);
  EXPECT_GT(HeroData::GET(11)->WorldRankFromServer, 1);
  EXPECT_EQ(std::ranges::count(storedAccount().tallies, std::pair(7, 1),
                               [](const Account::Tally& tally) { return std::pair(tally.hero, tally.v1); }),
            1)
      << "they are kept under their stage";
}

TEST_F(ShopRequestTest, BallHoldsThreeCards) {
  logIn("Rowan", [](Account& account) { account.ball = account.ball_super = 30; });
  int sinceHero = 0;
  for (int i = 0; i < 60; ++i) {
    const AddResourceData got = ask<BallOpen>(i % 2).addresourceData;
    if (i % 2 == 1) sinceHero = got.hero.empty() ? sinceHero + 1 : 0;
    EXPECT_EQ(UIDataManager::Instance()->SuperBallOpenCount, sinceHero);
    EXPECT_EQ((got.gold > 0) + (got.chip > 0) + got.mod.size() + got.item.size() + got.spray.size() + got.skin.size() +
                  got.hero.size(),
              3u);
  }
  EXPECT_TRUE(refuses<BallOpen>(Error::NotEnoughBalls, 0));
  EXPECT_TRUE(refuses<BallOpen>(Error::NotEnoughSuperBalls, 1));
  EXPECT_LT(sinceHero, 30) << "one of them held a hero";
  ask<TimeUpdate>();  // as in the lobby: the client counts the day's attendance with this reply
  EXPECT_EQ(toJson<SchoolInfo>(record), toJson(stored().school_record_info));
  expectAccountsMatch();
}

TEST_F(ShopRequestTest, TodaysHeroIsSoldWithSkins) {
  logIn("Rowan", [](Account& account) {
    account.ball_super = 50;
    account.research_list.push_back(505);  // the player got this goal's hero, and has used it up by combining
  });
  while (ask<TimeUpdate>().t_h_id != 6) now = now + std::chrono::days(1);
  EXPECT_TRUE(refuses<TodayHeroPurchase>(Error::OfferOver, 7, ""));
  EXPECT_TRUE(refuses<TodayHeroPurchase>(Error::BadRequest, 6, "1"));
  EXPECT_TRUE(refuses<TodayHeroPurchase>(Error::AlreadyTaken, 6, "2,2"));
  EXPECT_EQ(ask<TodayHeroPurchase>(6, "2").ball_super, 32);
  EXPECT_TRUE(user.IsOwnSkin(2));
  EXPECT_TRUE(refuses<TodayHeroPurchase>(Error::AlreadyTaken, 6, ""));
  while (ask<TimeUpdate>().t_h_id != 1) now = now + std::chrono::days(1);
  EXPECT_EQ(ask<TodayHeroPurchase>(1, "4").ball_super, 3) << "a legendary skin";
  expectAccountsMatch();
}

TEST_F(ShopRequestTest, TodaysHeroAvoidsRewardsOfGoals) {
  std::vector<int> withoutGoal = game->tables.heroes;
  for (const ResearchScript& goal : game->tables.research)
    if (goal.Kind == ResearchScript::HERO) std::erase(withoutGoal, goal.Reward);
  const struct {
    std::vector<int> owned;
    int offered;
    const char* why;
  } cases[] = {{{1, 2, 3}, 9, "a goal brings the hero of the day"},
               {{4}, 4, "its skins are on sale"},
               {{}, 13, "a newcomer chooses first"},
               {withoutGoal, 11, "only goals are left"}};
  while (heroOfTheDay(game->tables) != 4) now = now + std::chrono::days(1);
  for (const auto& [owned, offered, why] : cases) {
    Account account;
    for (const int id : owned) account.hero_info.push_back({.id = id});
    EXPECT_EQ(heroOnSale(account, game->tables), offered) << why;
  }

  logIn("Rowan", [](Account& account) {
    account.ball_super = 20;
    std::erase_if(account.hero_info, [](const HeroInfo& hero) { return hero.id > 3; });
  });
  const int offered = ask<TimeUpdate>().t_h_id;
  EXPECT_EQ(ask<TodayHeroPurchase>(offered, "").ball_super, 11);
  EXPECT_EQ(ask<TimeUpdate>().t_h_id, offered) << "the same all day";
}

TEST_F(ShopRequestTest, ResearchConditionsMatchClient) {
  logIn("Rowan", [this](Account& account) {
    makeRich(account);
    clearUpTo(account, 15);
    account.record_info.TotalLeagueRank = 2;
    account.record_info.TotalWorld = 60;
    account.gain(Goods().AddMod(101, 7).AddMod(103, 3).AddMod(104, thing::mostCopies + 1).AddItem(1, 3), game->tables);
    account.gain(Goods().AddHero(6), game->tables);  // one of the goals is a skin of this hero
  });
  EXPECT_TRUE(refuses<BannerChange>(Error::NotOwned, 1));
  for (int round = 0; round < 3; ++round)
    for (const auto& goal : ResearchScript::GET_LIST()) {
      const bool isMet = goal->isMeetCondition();
      EXPECT_EQ(ask<ResearchReward>(goal->ID).IsSucceed(), isMet) << goal->ID;
      takeBoxText();
    }
  EXPECT_EQ(record.ModResearchCount, 2);
  expectAccountsMatch();

  ask<BannerChange>(1);
  EXPECT_EQ(user.Banner, 1);
  EXPECT_EQ(ask<BannerInfo>("Rowan").banner, "1;;Rowan;2026-06-10 12:00:00");
  EXPECT_EQ(ask<BannerIdInfo>(2).banner, "2;;Rowan;0");
  EXPECT_TRUE(refuses<BannerInfo>(Error::UnknownPlayer, "Nobody"));
}
