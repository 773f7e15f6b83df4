// Reports of battles that can't have been.
#include "net/requests/league_requests.h"
#include "net/requests/war_island_requests.h"
#include "play_test.h"

using namespace engine;

namespace {

struct BattleCheckTest : PlayTest {
  BattleCheckTest() {
    game->believesReports = false;
    logIn("Rowan", prepared::lineup({1, 2, 3, 5, 7}));
  }

  // As the battle that has just begun can be won.
  Log victory() const {
    EXPECT_GT(foes().count(), 0);
    return Log::ofFiveHeroes().beat(foes());
  }
  template <class End, class... Arguments>
  void expectBelieved(bool isBelieved, const char* what, const Log& log, const Arguments&... arguments) {
    UIDataManager::Instance()->battleLog = log.text;
    if (isBelieved)
      EXPECT_TRUE(ask<End>(arguments...).IsSucceed()) << what << ": " << boxText();
    else
      EXPECT_TRUE(refuses<End>(Error::ForgedPacket, arguments...)) << what;
  }
};

}  // namespace

TEST_F(BattleCheckTest, AStageIsWonAsItCanBe) {
  ask<StageStart>(1);
  seconds = 70;
  expectBelieved<StageEnd>(false, "nobody fights", Log().end(0));
  expectBelieved<StageEnd>(false, "another's hero", Log().introduce(16).beat(foes()).end(0));
  expectBelieved<StageEnd>(false, "one hero twice", Log().introduce(1).introduce(1).beat(foes()).end(0));
  expectBelieved<StageEnd>(false, "one who stays at home", Log().introduce(8).beat(foes()).end(0));
  expectBelieved<StageEnd>(false, "the foes stand", Log::ofFiveHeroes().end(0));
  Log unhurt = Log::ofFiveHeroes();
  for (const auto& [unit, count] : foes().units)
    for (int i = 0; i < count; ++i) unhurt.meet(unit).fall(unhurt.units - 1);
  expectBelieved<StageEnd>(false, "they fall without a blow", unhurt.end(0));
  expectBelieved<StageEnd>(false, "a blow of giants", victory().hit(3'000'000).end(0));
  expectBelieved<StageEnd>(false, "a crowd that the stage hasn't", victory().beat(101, 300).end(0));

  const auto inTwoSeconds = [](Log log) {
    for (std::size_t at; (at = log.text.find(",6000,")) != std::string::npos;) log.text.replace(at, 6, ",200,");
    return log;
  };
  seconds = 4;
  expectBelieved<StageEnd>(false, "won while it was loading", inTwoSeconds(victory().end(0)));
  seconds = 50;
  expectBelieved<StageEnd>(false, "longer than since its start", victory().end(0));
  seconds = 70;
  expectBelieved<StageEnd>(true, "all that is well", victory().end(0));

  ask<StageStart>(1);
  seconds += 12;
  expectBelieved<StageEnd>(true, "the strongest need two seconds", inTwoSeconds(victory().end(0)));

  ask<StageStart>(1);
  logIn();
  UIDataManager::Instance()->battleLog = Log::ofFiveHeroes().text;
  EXPECT_TRUE(refuses<StageEnd>(Error::NoBattle)) << "its client has begun anew since";
}

TEST_F(BattleCheckTest, EveryOtherModeAsksForItsFoesToo) {
  ask<FriendlyStart>("Doodle");
  seconds += 70;
  expectBelieved<FriendlyEnd>(false, "friendly", Log::ofFiveHeroes().end(1));
  expectBelieved<FriendlyEnd>(true, "friendly", victory().end(1));

  ask<LeagueStart>(0);
  seconds += 70;
  expectBelieved<LeagueEnd>(false, "league", Log::ofFiveHeroes().end(1));
  expectBelieved<LeagueEnd>(true, "a defeat", Log::ofFiveHeroes().end(0));

  ask<SummonInit>(1);
  ask<SummonStart>(record.SummonID, 0);
  seconds += 70;
  expectBelieved<SummonEnd>(false, "raid", Log::ofFiveHeroes().end(1));
  const std::int64_t core = foes().hitPoints;
  expectBelieved<SummonEnd>(true, "raid", victory().hit(5000).end(1));
  EXPECT_EQ(stored().summonDamage, core) << "nobody harms a boss more than that";
}

TEST_F(BattleCheckTest, ARoundIsHeldWhenItsWavesHaveFallen) {
  ask<DefenceStart>(1, 0);
  seconds += 200;
  const Log first = victory();
  UIDataManager::Instance()->battleLog = first.text;
  EXPECT_EQ(ask<DefenceEnd>("0").last_round, 1);
  Log idle;
  UIDataManager::Instance()->battleLog = idle.text;
  EXPECT_EQ(ask<DefenceEnd>("0").last_round, 1) << "the clock ran out";
  EXPECT_TRUE(refuses<DefenceEnd>(Error::NoBattle, "0"));
}
