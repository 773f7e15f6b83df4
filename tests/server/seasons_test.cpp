/*
 * Tests how the server closes weeks and months: how it ranks players, fades league points, pays
 * rewards and resets missions when the date changes. Typically a test shapes a stored account
 * through logIn or prepareAccount, moves the shared clock `now` and then makes a request, since
 * the effect shows only in an answer or in the stored account. The order matters: a ranking's
 * score is the growth since its period began, so victories have to be added before the clock moves
 * on. Some tests set the clock wrong and back again, and then expect to find the account as it
 * was.
 */
#include "community/clan/clan_requests.h"
#include "lobby/lobby_requests.h"
#include "modes/campaign/league/league_requests.h"
#include "modes/war_island/hub/war_island_requests.h"
#include "research/research_requests.h"
#include "rewards/weekly/weekly_reward_requests.h"
#include "rewards/weekly/weekly_reward_script.h"
#include "rules/errors.h"
#include "server/account.h"
#include "server/community/clans.h"
#include "server/play_test.h"
#include "shop/shop_requests.h"

namespace {

using std::chrono::days;

// Ids of two rankings. The score of 201 grows with TotalWorldWin, so a test can give a player an
// exact score by raising that total.
constexpr int worldWins = 201, damage = 501;

// Gives Rowan 5000 victories before the first request for awards, so that old victories would be
// noticed in a score. They don't count: one more makes the total 5001 and the weekly score 1.
struct SeasonsTest : PlayTest {
  void SetUp() override {
    logIn("Rowan", [](Account& account) { account.record_info.TotalWorldWin = 5000; });
    ask<WeeklyRewardMyAward>();
  }
  // Adds to the total instead of setting it, because the score is the total's growth. It logs in
  // as Rowan, so he is the current player afterwards, whoever was before.
  void winStages(int count) {
    logIn("Rowan", [count](Account& account) { account.record_info.TotalWorldWin += count; });
  }
  std::ptrdiff_t lettersOf(RecordTypes::Place place) const {
    return std::ranges::count(mail(), int(place), &MessageData::kind);
  }
};

TEST_F(SeasonsTest, RankingsHaveRivalsAndCurrentScores) {
  for (const WeeklyRewardScript& ranking : game->tables.rankings) {
    if (WeeklyRewardScript::IsRemoveID(ranking.id)) continue;
    const WeeklyRewardInfo week = ask<WeeklyRewardInfo>(ranking.id);
    EXPECT_EQ(week.list.size(), 50u) << ranking.id;
    // Without a victory in this period there is no place. Rank 0 means unranked, so it mustn't be
    // taken for a rank better than 1.
    EXPECT_EQ(week.my_rank, 0);
    EXPECT_EQ(ask<MonthlyRewardInfo>(ranking.id).list.size(), 50u);
  }
  EXPECT_EQ(ask<SummonMain>().c_s_r.size(), 20u);
  EXPECT_EQ(ask<DefenceMain>().c_s_r.size(), 20u);

  win(1);
  const WeeklyRewardInfo week = ask<WeeklyRewardInfo>(worldWins);
  EXPECT_EQ(week.my_score, 1);
  // One point leaves Rowan behind the first hundred. The empty award list below depends on this:
  // he has a score when the week ends, but no reward.
  EXPECT_GT(week.my_rank, 100);
  EXPECT_EQ(ask<BannerWeeklyRewardInfo>(week.list[0].nickname, worldWins).point, week.list[0].score);
  EXPECT_TRUE(refuses<BannerMonthlyRewardInfo>(Error::UnknownPlayer, "Nobody", damage));
  EXPECT_TRUE(refuses<WeeklyRewardInfo>(Error::BadRequest, 7));
  now = now + days(7);
  EXPECT_TRUE(ask<WeeklyRewardAwardList>().weekly_reward_list.empty()) << "only the first hundred are rewarded";
}

TEST_F(SeasonsTest, CachedRankingHasCallersCurrentScore) {
  const auto leader = [this] { return ask<WeeklyRewardInfo>(worldWins).list.at(0).nickname; };
  const auto winAs = [this](const char* nickname, int wins) {
    prepareAccount(nickname, [=](Account& account) { account.record_info.TotalWorldWin += wins; });
  };
  logIn("Bea");
  ask<WeeklyRewardMyAward>();
  logIn("Rowan");
  // With the limit at 0, even this handful of accounts is served from the cache, which the rest of
  // the test needs.
  game->resultCache.manyAccounts = 0;
  const std::string rival = leader();
  winAs("Bea", 2000);
  // Bea's 2000 victories are stored, but the ranking cached by the first leader() is still served.
  // The caller's own score is current even then, so Rowan's 1000 lead at once in the next step.
  EXPECT_EQ(leader(), rival);
  winAs("Rowan", 1000);
  EXPECT_EQ(leader(), "Rowan");
  // Five seconds later the cached ranking is renewed: Bea leads with 2000, and Rowan with 1000 is
  // second.
  seconds = seconds + 5;
  EXPECT_EQ(leader(), "Bea");
  EXPECT_EQ(ask<WeeklyRewardInfo>(worldWins).my_rank, 2);
  // Rowan now has 3000 against Bea's 2000, and the week ends without another ranking request. Rank
  // 2 for Bea shows that the final places don't come from the last cached ranking, in which she
  // led.
  winAs("Rowan", 2000);
  now = now + days(7);
  logIn("Bea");
  EXPECT_EQ(ask<WeeklyRewardAwardList>().weekly_reward_list.at(0).rank, 2) << "the last seconds count as well";
}

TEST_F(SeasonsTest, WeeklyRewardIsPaidOnceAfterWeek) {
  winStages(1000);
  // While the week is still running, the refusal is the same as after the payment.
  EXPECT_TRUE(refuses<WeeklyRewardRecv>(Error::AlreadyTaken));
  now = now + days(7);
  // Sent directly and not through ask, so the replies have to be awaited before `user` has the
  // flags and the winners.
  WeeklyRewardTopUser::Request({}, {});
  awaitReplies();
  EXPECT_TRUE(user.weekly_reward);
  EXPECT_FALSE(user.monthly_reward);
  EXPECT_EQ(std::ranges::find(user.weekly_reward_info, worldWins, &RewardFirstUser::id)->nickname, "Rowan");
  EXPECT_EQ(ask<WeeklyRewardInfo>(worldWins).my_score, 0) << "of the new week";
  // Seven days end the week but not the month here, so the 1000 victories still count in the
  // monthly ranking while the weekly score starts again at 0.
  EXPECT_EQ(ask<MonthlyRewardInfo>(worldWins).my_score, 1000);

  EXPECT_EQ(ask<WeeklyRewardAwardList>().weekly_reward_gold, 500'000);
  EXPECT_EQ(ask<WeeklyRewardRecv>().r_chip, 5000);
  EXPECT_FALSE(user.weekly_reward);
  EXPECT_TRUE(refuses<WeeklyRewardRecv>(Error::AlreadyTaken));
  expectAccountsMatch();
}

TEST_F(SeasonsTest, RewardsWaitDuringAbsence) {
  winStages(2000);
  now = now + days(7);
  // Lets the server close the first week before more victories come, so that each 2000 falls into
  // a week of its own.
  ask<WeeklyRewardMyAward>();
  winStages(2000);
  now = now + days(100);
  const WeeklyRewardAwardList awards = ask<WeeklyRewardAwardList>();
  // Two weeks at 500'000 each make 1'000'000. Both lie in the same month, which is paid once with
  // 500'000. Taking the monthly reward has to leave the weekly gold waiting.
  EXPECT_EQ(awards.weekly_reward_gold, 1'000'000);
  EXPECT_EQ(awards.monthly_reward_gold, 500'000);
  EXPECT_EQ(ask<MonthlyRewardRecv>().r_gold, 500'000);
  EXPECT_EQ(user.weekly_reward_gold, 1'000'000);
}

TEST_F(SeasonsTest, LastMinuteOfFebruaryDecides) {
  now = engine::Date(2027, 2, 28, 23, 59);
  // The rivals' best score is read in the same minute in which it is beaten, so one point more is
  // enough for the first place. A minute later it is March, and the award must still give that
  // place.
  const int best = ask<MonthlyRewardInfo>(worldWins).list.at(0).score;
  winStages(best + 1);
  EXPECT_EQ(ask<MonthlyRewardInfo>(worldWins).my_rank, 1);
  now = engine::Date(2027, 3, 1);
  EXPECT_EQ(ask<WeeklyRewardAwardList>().monthly_reward_list.at(0).rank, 1);
}

TEST_F(SeasonsTest, WeeklyLeagueLeaderGetsBanner) {
  constexpr int crown = 5, top = 406;
  // Logs in a second time after the week has passed, because only then does the client's record
  // show whether the week was won.
  const auto leadWith = [this](int points) {
    logIn("Rowan", [points](Account& account) { account.league.points = points; });
    now = now + days(7);
    logIn("Rowan");
  };
  leadWith(1000);  // the rival Incunable has more points
  EXPECT_EQ(record.TotalLeagueOne, 0);
  EXPECT_TRUE(refuses<ResearchReward>(Error::NotReached, top));
  leadWith(2000);
  EXPECT_EQ(record.TotalLeagueOne, 1);
  ask<ResearchReward>(top);
  EXPECT_EQ(ask<BannerIdInfo>(crown).banner, "5;;Rowan;2026.06.24");
  expectAccountsMatch();

  // Changes the points without a new login, so the LeagueMain request alone has to close the week
  // and update the record.
  prepareAccount("Rowan", [](Account& account) { account.league.points = 2000; });
  now = now + days(7);
  ask<LeagueMain>();
  EXPECT_EQ(record.TotalLeagueOne, 2) << "also of one who stays logged in";
}

TEST_F(SeasonsTest, LeagueWeekEndsAfterRunningBattle) {
  logIn("Rowan", [](Account& account) { account.league.points = 300; });
  const std::string resting = ask<LeagueMain>().r_h;
  EXPECT_TRUE(ask<LeagueStart>(0).IsSucceed()) << takeBoxText();
  now = now + days(5);
  // The battle began before the week ended, so the old week stays open for its points and no
  // letter has come yet. The next request closes the week, sends the letter and takes a fifth,
  // rounded down: 312 points would become 312 - 62 = 250.
  const int points = report<LeagueEnd>(Log::ofFiveHeroes().beat(6, 5).end(1)).l_wp;
  EXPECT_GT(points, 300);
  EXPECT_EQ(lettersOf(RecordTypes::Place::LeagueWeekend), 0);
  ask<MessageList>(0);
  EXPECT_EQ(lettersOf(RecordTypes::Place::LeagueWeekend), 1);
  const LeagueMain next = ask<LeagueMain>();
  EXPECT_EQ(next.l_wp, points - points / 5);
  EXPECT_NE(next.r_h, resting);
}

TEST_F(SeasonsTest, LeaguePaysForMissedWeeks) {
  const auto paidAfter = [this](int weeks) {
    // The mail is emptied so that only the letters of this absence are counted.
    logIn("Rowan", [](Account& account) { account.league.points = 1000, account.mail.clear(); });
    now = now + days(7 * weeks);
    logIn();
    return lettersOf(RecordTypes::Place::LeagueWeekend);
  };
  EXPECT_EQ(paidAfter(3), 3);
  // Each missed week takes a fifth: 1000, 800, 640, 512.
  EXPECT_EQ(storedAccount().league.points, 512);
  EXPECT_EQ(paidAfter(9), 4);
  // Letters stop at four, but the points fade for each week, with the fifth rounded down: 1000,
  // 800, 640, 512, 410, 328, 263, 211, 169, 136.
  EXPECT_EQ(storedAccount().league.points, 136) << "all nine weeks count";
}

TEST_F(SeasonsTest, PointsOfAbsentPlayersFade) {
  logIn("Ada", [](Account& account) { account.league.points = 5000; });
  logIn("Rowan", [](Account& account) { account.league.points = 3500; });
  const auto leader = [this] {
    const LeagueMain league = ask<LeagueMain>();
    return std::pair(league.nickname.at(0), league.wp.at(0));
  };
  EXPECT_EQ(leader(), std::pair(std::string("Ada"), 5000));
  now = now + days(14);
  // Two weeks take Ada from 5000 over 4000 to 3200, although she hasn't logged in.
  EXPECT_EQ(leader(), std::pair(std::string("Ada"), 3200));
  EXPECT_EQ(record.TotalLeagueOne, 0) << "Ada was ahead in both weeks";
  // Rowan's 3000 are still below Ada's 3200, so the third week is hers too. At its end she has
  // 2560 and he 2400.
  logIn("Rowan", [](Account& account) { account.league.points = 3000; });
  now = now + days(7);
  EXPECT_EQ(leader(), std::pair(std::string("Ada"), 2560));
  logIn("Rowan", [](Account& account) { account.league.points = 2561; });
  EXPECT_EQ(leader(), std::pair(std::string("Rowan"), 2561));
  logIn("Ada");
  // The ranking has worked out the absent Ada's points by itself. Her account must hold the same
  // number once she returns.
  EXPECT_EQ(storedAccount().league.points, 2560);

  // Rowan ends the fourth week one point ahead, with 2561 against 2560. Ada's three weeks are
  // credited when she logs in, from the points that were valid at the end of each week.
  now = now + days(7);
  logIn("Rowan");
  EXPECT_EQ(record.TotalLeagueOne, 1);
  logIn("Ada");
  EXPECT_EQ(record.TotalLeagueOne, 3) << "Rowan has won the fourth week, though his points have faded by now";
}

TEST_F(SeasonsTest, WrongClockCostsNoPoints) {
  winStages(300);
  logIn("Rowan", [](Account& account) { account.league.points = 1000; });
  // The logins at 4000 and 4007 days ahead both close weeks, so the server has to be able to take
  // back more than one such change.
  now = now + days(4000);
  logIn();
  now = now + days(7);
  logIn();
  winStages(20);
  now = now + days(-4007);
  logIn();
  EXPECT_EQ(storedAccount().league.points, 1000);
  // The 300 victories from before the jump and the 20 won during it all belong to the right week.
  EXPECT_EQ(ask<WeeklyRewardInfo>(worldWins).my_score, 320);
  EXPECT_EQ(ask<MonthlyRewardInfo>(worldWins).my_score, 320);

  const engine::Date right = now;
  // Bea begins on a wrong date and sees a change of week there, so her account has no earlier
  // state from the right week to return to. Her 2000 points must stay all the same.
  for (const int ahead : {365, 372}) {
    now = right + days(ahead);
    logIn("Bea");  // who has begun while the clock was ahead
  }
  logIn("Bea", [](Account& account) { account.league.points = 2000; });
  now = right;
  logIn("Bea");
  EXPECT_EQ(storedAccount("Bea").league.points, 2000);
}

TEST_F(SeasonsTest, NothingIsLostWhileClockIsWrong) {
  // Waits until the server has noticed the date, then makes the requests at which a week or month
  // may be closed.
  const auto visit = [this](engine::Date date) {
    now = date;
    awaitServersClock();
    logIn();
    ask<TimeUpdate>();
    ask<LeagueMain>();
    ask<WeeklyRewardAwardList>();
  };
  // Gathers values that a change of week would reset or reduce, so that one comparison covers them
  // together.
  const auto possessions = [this] {
    const Account& account = storedAccount();
    const Clan clan = game->clans->of("Rowan").value();
    return std::vector{
        account.league.points, ask<WeeklyRewardInfo>(worldWins).my_score, ask<MonthlyRewardInfo>(worldWins).my_score,
        clan.attendances,      game->clans->missionProgress(clan),        account.worldMissions.at(0).c};
  };
  engine::Date right = now;
  game->clans->save(game->clans->found("Readers", "Rowan"));
  for (const int wrong : {1, 5, 8, 400, -1, -4, -40, -4000}) {
    logIn("Rowan", [](Account& account) {
      account.record_info.TotalWorldWin += 10;
      account.league.points += 100;
      ++account.worldMissions.at(0).c;
      for (int* battles : {&account.record_info.TotalWorld, &account.record_info.TotalLeague,
                           &account.record_info.TotalDefence, &account.record_info.TotalSummon})
        *battles += 3;
    });
    ask<ClanAttendance>();
    const std::vector<int> before = possessions();
    visit(right + days(wrong));
    // The clock returns a minute later than it left, as time goes on while it is wrong. The values
    // must be equal even so.
    right = right + std::chrono::minutes(1);
    visit(right);
    EXPECT_EQ(possessions(), before) << wrong;
  }
  const std::vector<int> before = possessions();
  for (const engine::Date date : {engine::Date(1970, 1, 1), engine::Date(2037, 1, 1), engine::Date(1970, 2, 1), right})
    visit(date);
  EXPECT_EQ(possessions(), before) << "several wrong weeks";
  // A real change of week must still take effect after all the wrong ones.
  visit(right + days(5));
  EXPECT_EQ(game->clans->missionProgress(game->clans->of("Rowan").value()), 0) << "the next week";
}

TEST_F(SeasonsTest, LateReturnerIsRankedBehindWinner) {
  winStages(5000);
  logIn("Bea");
  ask<WeeklyRewardMyAward>();
  logIn("Bea", [](Account& account) { account.record_info.TotalWorldWin += 4000; });
  // Rowan won the first week with 5000 against 4000 and sees his awards three times before Bea
  // returns. That mustn't move her up to rank 1, and the two weeks in which she did nothing
  // mustn't give her places.
  for (int week = 0; week < 3; ++week) {
    now = now + days(7);
    logIn("Rowan");
    ask<WeeklyRewardAwardList>();
  }
  logIn("Bea");
  const std::vector<RewardData> places = ask<WeeklyRewardAwardList>().weekly_reward_list;
  ASSERT_EQ(places.size(), 1u);
  EXPECT_EQ(places[0].rank, 2);
}

TEST_F(SeasonsTest, UnclaimedWeeklyMissionIsPaidByMail) {
  logIn("Rowan", [](Account& account) {
    account.worldMissions = {{.i = 2, .c = 10}, {.i = 4, .c = 1}, {.i = 7, .c = 20, .r = true}, {}, {}, {}};
  });
  now = now + days(5);
  // The first request after the change of week has to send the letter. Of the three missions set
  // above, just one leads to a letter.
  ask<TimeUpdate>();
  EXPECT_EQ(lettersOf(RecordTypes::Place::StageWeekMission), 1);
}

TEST_F(SeasonsTest, ClanWeekBeginsBeforeBattlesCount) {
  const auto fightThree = [this] {
    prepareAccount("Rowan", [](Account& account) {
      RecordInfo& record = account.record_info;
      // Three battles of each of the four kinds advance the clan's mission by 3, not by 12.
      for (int* battles : {&record.TotalWorld, &record.TotalLeague, &record.TotalDefence, &record.TotalSummon})
        *battles += 3;
    });
  };
  const auto progress = [this] { return game->clans->missionProgress(game->clans->of("Rowan").value()); };
  const auto attendances = [this] { return game->clans->of("Rowan")->attendances; };
  game->clans->save(game->clans->found("Readers", "Rowan"));
  EXPECT_TRUE(ask<ClanAttendance>().IsSucceed());
  fightThree();
  now = now + days(5);
  awaitServersClock();
  EXPECT_EQ(progress(), 0);
  fightThree();
  EXPECT_EQ(progress(), 3);
  EXPECT_EQ(attendances(), 0);
  now = now + days(-5);  // the system's clock was ahead
  awaitServersClock();
  // The 3 from before the jump and the 3 fought in the wrong week add up to 6. The attendance is
  // back as well, so another one on that day is refused.
  EXPECT_EQ(progress(), 6);
  EXPECT_EQ(attendances(), 1);
  EXPECT_TRUE(refuses<ClanAttendance>(Error::AlreadyTaken));
}

}  // namespace
