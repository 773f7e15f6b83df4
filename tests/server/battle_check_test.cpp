// Reports of battles that can't have been.
#include "core/base/id_list.h"
#include "data/tables/summon_script.h"
#include "modes/campaign/league/league_requests.h"
#include "modes/war_island/hub/war_island_requests.h"
#include "play_test.h"
#include "rules/errors.h"
#include "server/account.h"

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
  EXPECT_EQ(storedAccount().summonDamage, core) << "nobody harms a boss more than that";
}

TEST_F(BattleCheckTest, ABossThatIsNearlyDownFallsWithItsPartInOneBlow) {
  constexpr int grade = 5;
  const auto whole = [this](int unit) { return int(game->tables.units.named(unit).GetSuperMonsterHP(grade)); };
  const SummonScript& boss = game->tables.summons.named(record.SummonID);
  const int part = boss.units().at(1);
  const auto inTheFirstSecond = [&](const Log& fall) {
    prepareAccount(
        "Rowan", prepared::heroesAt(1, 0) + [&](Account& all) {
          all.record_info.SummonRank = grade;
          all.record_info.SummonHP = joinIds({whole(boss.id) / 50, 1, 1, 1});
        });
    ask<SummonStart>(boss.id, 0);
    seconds += 8;
    Log log = Log(fall).end(1);
    for (std::size_t at; (at = log.text.find(",6000,")) != std::string::npos;) log.text.replace(at, 6, ",50,");
    return log;
  };
  const Log blow = Log::ofFiveHeroes().meet(boss.id).hit(whole(part)).fall(5);
  expectBelieved<SummonEnd>(false, "no part has fallen", inTheFirstSecond(blow));
  expectBelieved<SummonEnd>(true, "the part's worth", inTheFirstSecond(Log(blow).meet(part).hit(50).fall(6)));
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
