/*
 * Plays stages against the server and checks what victories, defeats and rewards do to the
 * account. A battle takes two requests: StageStart opens it, and StageEnd reports it with a log,
 * from which the server works out the result. Logs are built by hand from Log::ofFiveHeroes,
 * except in one test where the game itself fights. `user` and `record` show what the client knows,
 * and storedAccount() what the server keeps, so a change has to arrive on both sides.
 */
#include "app/game_master.h"
#include "data/player/hero_requests.h"
#include "engine/base/random.h"
#include "engine/net/network_faults.h"
#include "lobby/alarms/popup_alarm_manager.h"
#include "play_test.h"
#include "rules/errors.h"
#include "server/account.h"
#include "shop/shop_requests.h"

using namespace engine;
using WorldTest = PlayTest;

TEST_F(WorldTest, FirstStageAndServerRestart) {
  logIn();
  EXPECT_EQ(LineupManager::Instance()->GetLineup(LineupManager::WORLD, true).size(), 5u);
  EXPECT_TRUE(refuses<StageStart>(Error::Locked, 2));

  EXPECT_FALSE(ask<StageStart>(1).seed.empty());
  // The log has hero 0 fall twice, which counts once, so with hero 1 the expected number is 2. It
  // has a supply box too, but a lost battle pays neither experience nor gold.
  const StageEnd lost = report<StageEnd>(Log::ofFiveHeroes().beat(101).fall(0).fall(0).fall(1).line(99, 36, "9"));
  EXPECT_EQ((std::array{lost.stage_now, lost.t_w, lost.t_w_w, lost.t_w_k, lost.t_w_d, lost.user_exp, lost.r_gold}),
            (std::array{1, 1, 0, 1, 2, 0, 0}));

  EXPECT_FALSE(win(1).s_f);
  EXPECT_GT(win(1).r_gold, 0);
  const int superBalls = user.BallSuper;
  // Stage 1 has three parts, and each victory moves on by one, from 1 to 4. Only the third one
  // completes the stage and brings a ball; the repeat below doesn't.
  EXPECT_TRUE(win(1).s_f);
  EXPECT_EQ(user.BallSuper, superBalls + 1);
  EXPECT_EQ(RecordManager::Instance()->GetAllList().back().data, "1,100");
  const StageEnd repeat = win(1, Log::ofFiveHeroes().fall(0));
  EXPECT_FALSE(repeat.s_f);
  EXPECT_EQ(repeat.c_s_r.u_r, 1) << "only the player's own battles were better";
  Log supplies = Log::ofFiveHeroes();
  for (int box = 0; box < 3; ++box) supplies.line(99, 36, "9");
  EXPECT_GT(win(1, supplies).r_gold, win(1).r_gold + 1000);
  EXPECT_EQ(user.GetStageNow(1), 4);
  expectAccountsMatch();

  const int gold = user.Gold;
  stopServer();
  startServer();
  // The gold has to come from what the stopped server had stored, and so does the completed stage
  // 1, without which stage 2 would be locked.
  logIn();
  EXPECT_EQ(user.Gold, gold);
  EXPECT_TRUE(ask<StageStart>(2).IsSucceed());
}

TEST_F(WorldTest, RealBattleLogIsAccepted) {
  // Fixes the random numbers, so that the battle doesn't go differently from run to run.
  seedRandom(1);
  logIn();
  GameMaster::Instance()->SelectedStageID = 1;
  GameMaster::Instance()->SceneToWorld(true);
  // The total rises only when the battle has been reported and accepted, so this waits for the
  // whole way from the fight to the server's answer.
  ASSERT_TRUE(app->runUntil([&] { return record.TotalWorld == 1; }, 600)) << log.all() << takeBoxText();
  EXPECT_EQ(user.GetStageNow(1), 2);
  EXPECT_GT(record.TotalWorldKill, 0);
  EXPECT_GE(storedAccount().bestScores.at("stage 1"), 10'000) << "somebody has survived";
  expectAccountsMatch();
}

TEST_F(WorldTest, FirstVictoryDropsMod) {
  // Six new players, so that a mod dropped by chance is unlikely to pass for one that is certain.
  for (const char* player : {"Ann", "Bob", "Cora", "Dan", "Eve", "Fay"}) {
    logIn(player);
    win(1);
    EXPECT_EQ(user.GetAllMods().size(), 1u) << "the lessons need one";
  }
}

TEST_F(WorldTest, BattleReportCountsOnce) {
  logIn();
  // No StageStart came before, so even a well-formed log is refused.
  UIDataManager::Instance()->battleLog = Log::ofFiveHeroes().end(0).text;
  EXPECT_TRUE(refuses<StageEnd>(Error::NoBattle));
  win(1);
  EXPECT_TRUE(refuses<StageEnd>(Error::NoBattle)) << "the same one again";

  ask<StageStart>(1);
  UIDataManager::Instance()->battleLog = "no,log:";
  EXPECT_TRUE(refuses<StageEnd>(Error::ForgedPacket));
  EXPECT_TRUE(report<StageEnd>(Log::ofFiveHeroes().end(0)).IsSucceed()) << "refusals leave the counter at both ends";

  const int battles = record.TotalWorld;
  for (int i = 0; i < 2; ++i) {
    ask<StageStart>(1);
    // Loses only the first reply: exchange gives true once and false from then on, and the lambda
    // is mutable to remember that. The fault is set after StageStart, so it hits the report. The
    // server has counted the battle by the time the same report comes again.
    http::setNetworkFaults([isLost = true](const std::string&) mutable {
      return http::NetworkFault{.error = std::exchange(isLost, false) ? "the reply is lost" : ""};
    });
    EXPECT_TRUE(report<StageEnd>(Log::ofFiveHeroes().end(0)).IsSucceed());
    http::setNetworkFaults({});
  }
  // The two battles of the loop and this one make 3.
  EXPECT_EQ(win(1).t_w, battles + 3) << "each counts once, though two were sent twice";

  ask<StageStart>(1);
  // Advances the packet number at the client alone, so it no longer fits the one that the server
  // expects.
  HttpAgent::INC_PACKET_NUMBER();
  EXPECT_TRUE(refuses<StageEnd>(Error::ForgedPacket));
}

TEST_F(WorldTest, ChallengesPayOncePerLevel) {
  logIn("Rowan", [this](PlayerState& account) {
    clearUpTo(account, 2);
    // Puts stage 2 at the highest challenge level. Stage 1 is merely complete, with 4 as its
    // stage_now, and each upgrade adds one: two of them make 6.
    account.stage(2).stage_now += StageDataScript::CHALLENGE_MAX;
  });
  EXPECT_TRUE(refuses<StageUpgrade>(Error::Locked, 3));
  EXPECT_TRUE(refuses<StageUpgrade>(Error::BadRequest, 2)) << "it is at the highest";
  EXPECT_TRUE(refuses<StageDowngrade>(Error::BadRequest, 1));
  ask<StageUpgrade>(1);
  ask<StageUpgrade>(1);
  EXPECT_EQ(user.GetStageNow(1), 6);

  // Both battles are fought at level 2, and the initializers run from left to right, so the one
  // without losses comes first. It pays 2 balls and the repeat none. Both count as challenge
  // victories, and the number of ordinary battles stays 0.
  const StageEnd first = win(1), second = win(1, Log::ofFiveHeroes().fall(2));
  EXPECT_EQ((std::array{first.r_ball_super, second.r_ball_super, second.t_w_c_w, second.t_w}),
            (std::array{2, 0, 2, 0}));
  EXPECT_LT(second.c_s_r.u_s, second.c_s_r.u_t_s);
  const StageChallengeRank ranking = ask<StageChallengeRank>(1);
  ASSERT_EQ(ranking.t_l.size(), 20u);
  EXPECT_GT(ranking.t_l.back().s, first.c_s_r.u_s) << "the rivals have gone further";
  // The fallen hero makes the second score lower, so the first one remains the best.
  EXPECT_EQ(second.c_s_r.u_t_s, first.c_s_r.u_s);
  EXPECT_EQ(ask<StageDowngrade>(1).stage_now, 5);

  ask<StageStart>(1);
  ask<StageUpgrade>(1);  // the player changes the level while the battle is still loading
  // Level 2 has been won before and level 1 hasn't. That this counts as a first victory shows that
  // the battle belongs to level 1, where it began, and not to the level chosen meanwhile.
  EXPECT_TRUE(report<StageEnd>(Log::ofFiveHeroes().beat(101, 3).end(0)).s_f);
  expectAccountsMatch();
}

TEST_F(WorldTest, ChallengeResearchIsAnnounced) {
  constexpr int research = 603, level = 3;
  logIn("Rowan", [this](PlayerState& account) {
    clearUpTo(account, 10);
    // Marks all three levels of stages 1 to 9 as won, and stage 10 stands at level 3. One victory
    // there is all that is missing, while another one in stage 1 changes nothing.
    for (int id = 1; id < 10; ++id) account.stage(id).s_f = {1, 1, 1};
    account.stage(10).stage_now += level;
    account.exp = 1'000'000;
  });
  const PopupAlarmManager& alarms = *PopupAlarmManager::Instance();
  win(1);
  EXPECT_FALSE(alarms.IsComplete(PopupAlarmManager::RESEARCH, research));
  win(10);
  EXPECT_TRUE(alarms.IsComplete(PopupAlarmManager::RESEARCH, research));
}

TEST_F(WorldTest, StageRewardStartsWeeklyMissions) {
  logIn("Rowan", [this](PlayerState& account) {
    clearUpTo(account, 2);
    account.school_list = {65};  // the lesson about weekly missions
  });
  EXPECT_TRUE(refuses<StageReward>(Error::NotReached, 3));
  EXPECT_TRUE(refuses<StageReward>(Error::BadRequest, 2));
  EXPECT_EQ(ask<StageReward>(1).kind.size(), 3u);
  EXPECT_TRUE(refuses<StageReward>(Error::AlreadyTaken, 1));
  EXPECT_TRUE(refuses<StageWeeklyMissionReward>(Error::NotReached, 1));
  EXPECT_TRUE(refuses<StageWeeklyMissionReward>(Error::BadRequest, 7));

  // This giver alternates between two missions: beating moths, and winning with an attacker. In the fourth week it
  // has none.
  std::set<int> missions;
  for (int week = 0; week < 3; ++week) {
    missions.insert(record.GetWorldMission(0).i);
    // Ten victories with three moths each fulfil either of the two missions, so the loop needn't
    // know which one this week has.
    for (int i = 0; i < 10; ++i) win(1, Log::ofFiveHeroes().beat(104, 3));
    EXPECT_EQ(ask<StageWeeklyMissionReward>(1).r_gold, 10'000);
    EXPECT_TRUE(record.GetWorldMission(0).r);
    EXPECT_TRUE(refuses<StageWeeklyMissionReward>(Error::AlreadyTaken, 1));
    expectAccountsMatch();
    now = now + std::chrono::days(7);
    // The client learns of the new week by these requests; the progress it shows would otherwise
    // still be the old one.
    logIn();
    ask<TimeUpdate>();
    EXPECT_EQ(record.GetWorldMission(0).c, 0);
  }
  EXPECT_EQ(missions, (std::set{1, 2}));
  EXPECT_EQ(record.GetWorldMission(0).i, 0);
  now = now + std::chrono::days(7);
  logIn();
  ask<TimeUpdate>();
  EXPECT_NE(record.GetWorldMission(0).i, 0);
}

TEST_F(WorldTest, MissionsCountFittingVictories) {
  logIn();
  prepareAccount("Rowan", [](Account& account) {
    account.worldMissions.at(0).i = 2;  // with an attacker
    account.worldMissions.at(2).i = 6;  // without losing a hero
  });
  for (const Log& battle : {Log::ofFiveHeroes().fall(0), Log::ofFiveHeroes()}) win(1, battle);
  // This log has no end, so the battle isn't a victory and neither mission may count it.
  ask<StageStart>(1);
  report<StageEnd>(Log::ofFiveHeroes());
  // Both victories had an attacker, but a hero fell in one of them, so the missions stand at 2 and
  // 1.
  EXPECT_EQ(storedAccount().worldMissions.at(0).c, 2);
  EXPECT_EQ(storedAccount().worldMissions.at(2).c, 1);
}

// Raises the line-up to the rank that each stage recommends, with the gold of the stages alone and few repeated
// battles.
TEST_F(WorldTest, StagesPayForRecommendedRanks) {
  constexpr int mostRepeats = 20;  // battles of about a minute each, in all stages together
  int repeats = 0;
  logIn();
  for (const StageDataScript& stage : game->tables.stages) {
    const int rank = std::stoi(stage.ChallengeValue[0]);
    for (const auto& member : LineupManager::Instance()->GetLineup(LineupManager::WORLD, true)) {
      const HeroInfo hero = *stored().findHero(member->ID());
      // The hero is a copy from before the loop, so its rank doesn't change here. The loop ends
      // when the upgrade succeeds, or at once if the rank is high enough. A refusal may only be
      // for lack of gold, and one more battle in the stage before has to earn it.
      while (hero.r < rank && !ask<HeroUpgrade>(hero.id, rank, hero.t).IsSucceed()) {
        EXPECT_EQ(takeBoxText(), Lang::ERROR_MSG(codeOf(Error::NotEnoughGold)));
        // Ends the test when the repeats are used up; without this limit, stages that pay too
        // little would keep the loop running.
        ASSERT_LE(++repeats, mostRepeats) << "stage " << stage.ID;
        win(stage.ID - 1);
      }
    }
    // Wins each part once, which unlocks the next stage and earns gold for its rank.
    for (int part = 0; part < stage.SubStageCount; ++part) win(stage.ID);
  }
  EXPECT_TRUE(user.IsCompletedStage());
  expectAccountsMatch();
}
