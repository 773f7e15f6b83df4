// Requests of the league, friendly battles and the war island. Battles are started by their requests, without loading a
// scene.
#include "app/game_master.h"
#include "data/player/lineup_requests.h"
#include "modes/campaign/league/league_requests.h"
#include "modes/war_island/hub/war_island_requests.h"
#include "play_test.h"
#include "rules/errors.h"
#include "rules/raid_bosses.h"
#include "server/account.h"
#include "server/contains.h"

using namespace engine;

namespace {

struct ModeRequestTest : PlayTest {
  // Starts a battle, and changes the client's data as GameMaster does: takes the price and counts the try.
  template <class Start, class... Arguments>
  Start begin(GameMaster::SceneType scene, const Arguments&... arguments) {
    const Start reply = ask<Start>(arguments...);
    EXPECT_TRUE(reply.IsSucceed()) << takeBoxText();
    user.DecGold(GameMaster::Instance()->GetBattleCost(scene, 1));
    record.LeagueTry += scene == GameMaster::LEAGUE;
    record.SummonTry += scene == GameMaster::WARISLAND_SUMMON;
    return reply;
  }
  SummonEnd raid(const Log& battle) {
    begin<SummonStart>(GameMaster::WARISLAND_SUMMON, record.SummonID, 1);
    return report<SummonEnd>(battle);
  }
};

}  // namespace

TEST_F(ModeRequestTest, LeaguePointsBoxesAndPrice) {
  logIn();
  const LeagueMain main = ask<LeagueMain>();
  EXPECT_EQ(main.rank, (std::vector{1, 2, 3, 4, 5}));
  EXPECT_TRUE(refuses<LeagueReward>(Error::NotOwned, 1));

  for (int i = 0; i < 4; ++i) {
    const LeagueStart start = begin<LeagueStart>(GameMaster::LEAGUE, 1);
    EXPECT_EQ(LineupManager::Instance()->GetEnemyNickname(LineupManager::ENEMY::LEAGUE), start.enemy_nickname);
    EXPECT_NE(start.enemy_nickname, "Rowan");
    report<LeagueEnd>(Log::ofFiveHeroes().beat(6, 5).end(1));
  }
  EXPECT_LT(record.LeagueRank, main.l_rank);
  prepareAccount("Rowan", [](Account& account) { account.league.points = leagueGradeFrom[0]; });
  begin<LeagueStart>(GameMaster::LEAGUE, 1);
  EXPECT_LT(report<LeagueEnd>(Log::ofFiveHeroes().end(0)).l_wp, leagueGradeFrom[0]);
  EXPECT_EQ(ask<LeagueReward>(4).l_box, 3);
  const std::vector<HeroInfo> best = ask<LeagueLineupAnalysis>("Incunable").hero_info;
  EXPECT_EQ(best.size(), 5u);
  EXPECT_EQ(std::ranges::count(best, 0, &HeroInfo::m4), 0) << "they wear all the mods that they can";
  EXPECT_EQ(ask<LeagueLineup>("Rowan").hero_id, stored().l_league);
  EXPECT_TRUE(contains(ask<LeagueRankList>().nickname, "Rowan"));
  EXPECT_EQ(record.TotalLeagueRank, 1) << "the best grade is kept";
  expectAccountsMatch();

  logIn("Rowan", [](PlayerState& account) { account.gold = 999; });
  ask<LeagueMain>();
  EXPECT_EQ(ask<LeagueStart>(1).E, "none") << "the player is told before the server is asked";
  EXPECT_NE(takeBoxText(), "");
  EXPECT_TRUE(refuses<LeagueStart>(Error::NotEnoughGold, 0));
  EXPECT_TRUE(refuses<LeagueLineupAnalysis>(Error::NotEnoughGold, "Incunable"));
  now = now + std::chrono::days(1);
  ask<TimeUpdate>();
  EXPECT_TRUE(ask<LeagueStart>(1).IsSucceed()) << "the first battle of each day is free";
}

TEST_F(ModeRequestTest, AbandonedLeagueBattleIsLost) {
  logIn("Rowan", [](Account& account) { account.league.points = 40; });
  ask<LeagueMain>();
  begin<LeagueStart>(GameMaster::LEAGUE, 1);
  EXPECT_EQ(storedAccount().league.points, 40);
  EXPECT_TRUE(win(1).IsSucceed());
  EXPECT_EQ(storedAccount().league.points, 40 - league::pointsOfADefeat);
  begin<LeagueStart>(GameMaster::LEAGUE, 1);
  logIn();
  EXPECT_EQ(storedAccount().league.points, 40 - 2 * league::pointsOfADefeat) << "also by closing the game";
}

TEST_F(ModeRequestTest, LeagueRivalsFollowWinRate) {
  const auto levelOfRival = [&](int won) {
    logIn("Rowan", [won](PlayerState& account) {
      for (HeroInfo& hero : account.hero_info) hero.r = hero.t = 40;
      account.record_info.TotalLeague = 30, account.record_info.TotalLeagueWin = won;
    });
    ask<LeagueMain>();
    return ask<LeagueStart>(0).enemy_hero_info.at(0).r;
  };
  EXPECT_LT(levelOfRival(5) + 3, levelOfRival(25));
}

TEST_F(ModeRequestTest, FriendlyBattleChangesNothing) {
  logIn();
  EXPECT_TRUE(refuses<FriendlyStart>(Error::UnknownPlayer, "Nobody"));
  const std::string before = storedText();
  EXPECT_EQ(ask<FriendlyStart>("Doodle").enemy_banner, "999;Marginalia;Doodle;");
  EXPECT_TRUE(refuses<LeagueEnd>(Error::NoBattle));
  EXPECT_EQ(report<FriendlyEnd>(Log().end(0)).w_n, "Doodle");
  EXPECT_EQ(storedText(), before);
  EXPECT_TRUE(win(1).IsSucceed()) << "it has counted as a packet";

  LineupManager::Instance()->Replied(LineupManager::FRIENDLY,
                                     ask<HeroSetLineup>(LineupManager::FRIENDLY, "1,2,3,5,0", "0,0,0"), {});
  EXPECT_EQ(ask<FriendlyStart>("Doodle").E, "none");
  EXPECT_EQ(takeBoxText(), Lang::MSG("INVALID_LINEUP"));
}

TEST_F(ModeRequestTest, EmptyFriendlyLineupCountsAsWorlds) {
  logIn("Rowan", [](PlayerState& account) {
    account.l_friendly.assign(lineup::members, 0);
    account.exp = UserData::SYNC_EXP.back();  // opens all formations
  });
  LineupManager& lineups = *LineupManager::Instance();
  using enum lineup::Kind;
  EXPECT_EQ(lineups.GetLineup(FRIENDLY, true).size(), std::size_t(lineup::members));
  EXPECT_TRUE(ask<FriendlyStart>("Doodle").IsSucceed());

  const auto change = [&](lineup::Kind kind, int formation) {
    lineups.SetFormation(kind, formation, [](bool) {});
    awaitReplies();
    expectAccountsMatch();
  };
  const int formation = lineups.GetFormation(WORLD);
  const std::string chain = lineups.GetChainAttack(WORLD);
  change(WORLD, formation + 1);
  EXPECT_EQ(lineups.GetFormation(FRIENDLY), formation + 1);
  EXPECT_EQ(lineups.GetChainAttack(FRIENDLY), chain);
  change(FRIENDLY, formation);  // from here on it has its own
  EXPECT_EQ(lineups.GetFormation(WORLD), formation + 1);
  EXPECT_EQ(lineups.GetLineup(FRIENDLY, true), lineups.GetLineup(WORLD, true));
  EXPECT_EQ(stored().l_friendly, stored().l_world);
}

TEST_F(ModeRequestTest, RaidBossKeepsDamageUntilBeaten) {
  logIn();
  EXPECT_EQ(record.SummonID, raidBoss::mildew) << "Wednesday's";
  EXPECT_TRUE(refuses<SummonInit>(Error::Locked, 2));
  ask<SummonInit>(1);
  EXPECT_TRUE(refuses<SummonStart>(Error::NotFound, raidBoss::rubout, 0));
  const int full = record.GetSummonCoreHP();

  const SummonEnd lost =
      raid(Log::ofFiveHeroes().meet(raidBoss::mildew).hit(700).beat(raidBoss::mildew + 1).line(0, 36, "9").end(0));
  EXPECT_TRUE(record.SummonHP.starts_with(format("{0},0,", full - 700))) << record.SummonHP;
  EXPECT_GT(lost.loot_gold, 0);
  EXPECT_GT(lost.r_gold, 500) << "the supplies are paid";
  EXPECT_EQ(lost.user_exp, 0);
  EXPECT_EQ(record.SupplyBreak, 1);
  raid(Log::ofFiveHeroes().end(1));
  EXPECT_EQ(record.GetSummonCoreHP(), 0);
  EXPECT_TRUE(record.IsClearSummonRank(raidBoss::mildew, 1));
  EXPECT_EQ(GameMaster::Instance()->GetBattleCost(GameMaster::WARISLAND_SUMMON, 1), 0) << "as is each first battle";

  EXPECT_EQ(raid(Log::ofFiveHeroes().beat(raidBoss::mildew + 2).end(0)).loot_gold, 0)
      << "only the marked part holds loot";
  EXPECT_EQ(record.GetSummonCoreHP(), full) << "a new one was summoned for it";
  raid(Log::ofFiveHeroes().end(1));
  EXPECT_TRUE(refuses<FellowshipReward>(Error::NotReached, 1));
  FellowshipReward::Request(0, {});
  awaitReplies();
  EXPECT_EQ(record.FellowshipSummonLv, 1);

  raid(Log::ofFiveHeroes().meet(raidBoss::mildew).hit(2 * full).end(0));
  EXPECT_EQ(record.GetSummonCoreHP(), 1) << "it falls by a victory alone";
  EXPECT_TRUE(refuses<SummonStart>(Error::DailyLimit, raidBoss::mildew, 0));
  EXPECT_EQ(ask<SummonMain>().c_s_r.size(), 20u) << "rivals fill the list";
  expectAccountsMatch();

  now = now + std::chrono::days(1);
  ask<TimeUpdate>();
  EXPECT_EQ(raid(Log::ofFiveHeroes().end(0)).r_gold, summonPrice) << "a lost battle pays at least its price";
}

TEST_F(ModeRequestTest, NextRaidBossHasOpenRank) {
  struct Case {
    int lastRank, cleared, rank;
  };
  for (const auto& [lastRank, cleared, rank] : {Case{4, 1, 2}, Case{4, 0, 1}, Case{2, 5, 2}, Case{0, 3, 1}}) {
    logIn("Rowan", [&](PlayerState& account) {
      RecordInfo& info = account.record_info;
      std::tie(info.SummonID, info.SummonRank, info.SummonHP) = std::tuple(raidBoss::rubout, lastRank, "0,0,0");
      std::tie(info.SummondRankList[raidBoss::rubout], info.SummondRankList[raidBoss::mildew]) =
          std::tuple(lastRank, cleared);
    });
    EXPECT_TRUE(ask<SummonStart>(raidBoss::rubout, 1).IsSucceed()) << takeBoxText();
    EXPECT_EQ(std::pair(record.SummonID, record.SummonRank), std::pair(raidBoss::mildew, rank));
  }
}

TEST_F(ModeRequestTest, RaidReportNeedsSameBoss) {
  logIn("Rowan", [](PlayerState& account) { account.record_info.SummondRankList[raidBoss::mildew] = 5; });
  ask<SummonInit>(0);
  ask<SummonInit>(1);
  begin<SummonStart>(GameMaster::WARISLAND_SUMMON, record.SummonID, 1);
  ask<SummonInit>(0);
  ASSERT_TRUE(ask<SummonInit>(6).IsSucceed());
  UIDataManager::Instance()->battleLog = Log::ofFiveHeroes().end(1).text;
  EXPECT_TRUE(refuses<SummonEnd>(Error::NoBattle));

  const int nearly =
      raid(Log::ofFiveHeroes().meet(raidBoss::mildew).hit(record.GetSummonCoreHP() - 1).end(0)).c_s_r.u_s;
  EXPECT_GT(raid(Log::ofFiveHeroes().end(1)).c_s_r.u_s, nearly) << "a victory scores for the whole boss";
  EXPECT_EQ(record.DailySummon, 2) << "the raid that was given up doesn't count";
}

TEST_F(ModeRequestTest, LostRequestBlocksNoLaterOne) {
  logIn();
  ask<SummonInit>(1);
  stopServer();
  SummonStart::Request(record.SummonID, 0, {});
  SummonInit::Request(0, {});
  FellowshipReward::Request(0, {});
  const auto awaited = [] {
    return std::array{bool(HttpAgent::awaited<SummonStart>()), bool(HttpAgent::awaited<SummonInit>()),
                      bool(HttpAgent::awaited<FellowshipReward>())};
  };
  EXPECT_EQ(awaited(), (std::array{true, true, true}));
  awaitReplies();
  EXPECT_EQ(awaited(), (std::array{false, false, false}));
}

TEST_F(ModeRequestTest, DefenceContinuesWhileAHeroStands) {
  logIn("Rowan", [](PlayerState& account) { account.record_info.TotalDefenceRound = 7; });
  record.ExpDefenceWin = 9;  // only ten rounds a day give experience, so only the next one does
  prepareAccount("Rowan", [](PlayerState& account) { account.exp_info.ExpDefenceWin = 9; });
  EXPECT_EQ(begin<DefenceStart>(GameMaster::WARISLAND_DEFENCE, 99, 1).start_round, 6);
  // The log of a later round only has that round's events.
  EXPECT_EQ(report<DefenceEnd>(Log::ofFiveHeroes().beat(foes()).fall(0).fall(1), "0").last_round, 6);
  EXPECT_EQ(report<DefenceEnd>(Log().beat(foes()).fall(2).fall(3).line(0, 34, "0,False,50"), "0").last_round, 7);
  EXPECT_GT(report<DefenceEnd>(Log().beat(foes()).fall(4), "0").r_gold, 0);
  const DefenceEnd lost = report<DefenceEnd>(Log().line(0, 36, "9").fall(0), "0");
  EXPECT_EQ((std::array{lost.last_round, lost.t_d_r, lost.r_gold, lost.t_d_d}), (std::array{8, 8, 500, 6}));
  EXPECT_TRUE(refuses<DefenceEnd>(Error::NoBattle, "0"));
  EXPECT_GT(ask<DefenceMain>().c_s_r.at(0).d_r, 8) << "a rival has held out for longer";
  EXPECT_EQ((std::array{record.ExpDefenceWin, stored().exp_info.ExpDefenceWin}), (std::array{10, 10}));
  expectAccountsMatch();

  record.ExpDefenceWin = 0;
  prepareAccount("Rowan", [](PlayerState& account) { account.exp_info.ExpDefenceWin = 0; });
  begin<DefenceStart>(GameMaster::WARISLAND_DEFENCE, 99, 1);
  const DefenceEnd defeat = report<DefenceEnd>(Log::ofFiveHeroes().fall(0).fall(1).fall(2).fall(3).fall(4), "0");
  EXPECT_EQ(defeat.c_s_r.u_s, 0) << "only victories score for their speed";
  EXPECT_EQ((std::array{record.ExpDefenceWin, stored().exp_info.ExpDefenceWin}), (std::array{0, 0}));

  logIn("Rowan", [](PlayerState& account) { account.record_info.TotalDefenceRound = 100; });
  EXPECT_EQ(begin<DefenceStart>(GameMaster::WARISLAND_DEFENCE, 99, 1).start_round, 96) << "the last round was held";
  EXPECT_EQ(user.Gold, stored().gold);
}
