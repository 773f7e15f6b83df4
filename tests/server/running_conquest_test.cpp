// The rules of a conquest, without sockets and screens.
#include "server/community/running_conquest.h"

#include "core/base/id_list.h"
#include "modes/war_island/conquest/conquest_script.h"
#include "play_test.h"
#include "rules/conquest.h"
#include "server/battle_check.h"
#include "server/battle_report.h"
#include "server/rewards.h"

namespace {

struct RunningConquestTest : PlayTest {
  RunningConquestTest() {
    conquest.enter("Ann", false);
    conquest.enter("Bob", false);
  }

  BattleReport read(const Log& battle) const { return *BattleReport::read(battle.text, game->tables, {}); }
  RunningConquest::Outcome fight(const std::string& who, int stage, const Log& battle) {
    conquest.fillPoints(who);
    conquest.begin(who, stage);
    conquest.passTime(60);
    return conquest.end(who, read(battle));
  }
  // Of any kind.
  void conquer(int stage) {
    const bool isArena = game->tables.conquest.named(stage).goal() == 10 || stage == 6 || stage == 13 || stage == 17;
    EXPECT_TRUE(fight("Ann", stage, Log::ofFiveHeroes().end(isArena ? 1 : 0)).hasConquered) << stage;
  }
  ConquestGameData::Stage stage(int id) const { return conquest.describe().stages.at(std::size_t(id - 1)); }
  Error refusal(const std::function<void()>& deed) const {
    try {
      deed();
    } catch (const Refusal& refusal) {
      return refusal.error;
    }
    return Error();
  }

  Dice dice{5};
  RunningConquest conquest{game->tables, dice, 0};
};

}  // namespace

TEST_F(RunningConquestTest, ProgressFollowsTheBattle) {
  EXPECT_EQ(fight("Ann", 1, Log::ofFiveHeroes().beat(101, 3).fall(0).fall(1).end(0)).progress, 3) << "those who stand";
  EXPECT_EQ(fight("Bob", 1, Log::ofFiveHeroes()).progress, 0) << "left before the end";
  const RunningConquest::Outcome rest = fight("Bob", 1, Log::ofFiveHeroes().end(0));
  EXPECT_EQ(std::pair(rest.progress, rest.hasConquered), std::pair(2, true));
  EXPECT_EQ(refusal([&] { fight("Ann", 1, {}); }), Error::StageConquered);

  conquest.begin("Ann", 2);
  fight("Bob", 2, Log::ofFiveHeroes().end(0));
  const ConquestGameData before = conquest.describe();
  conquest.end("Ann", read(Log::ofFiveHeroes()));
  EXPECT_EQ(conquest.describe().fury, before.fury) << "who leaves a stage that another has conquered, loses nothing";
  EXPECT_EQ(conquest.describe().records.size(), before.records.size());

  const Log oneRound = Log::ofFiveHeroes().beat(foesOfStronghold(game->tables, 1));
  EXPECT_EQ(fight("Ann", 4, Log(oneRound).end(2)).progress, 2) << "it is held before the card after it";
  EXPECT_EQ(fight("Ann", 4, Log(oneRound).line(99, 35, "0,0").beat(101).end(0)).progress, 2) << "the next isn't";
  EXPECT_EQ(fight("Ann", 4, Log::ofFiveHeroes().end(1)).progress, 6) << "all five";
}

TEST_F(RunningConquestTest, ABossKeepsItsWounds) {
  conquer(3);
  const int whole = std::stoi(stage(6).named_hp);
  const std::string healing = "4," + std::to_string(whole / 4);
  const Log unneeded = Log::ofFiveHeroes().meet(9410).line(5, 6, healing);
  EXPECT_EQ(fight("Ann", 6, Log(unneeded).hit(whole / 4).beat(9411).end(0)).progress, 25);
  EXPECT_EQ(std::stoi(stage(6).named_hp), whole - whole / 4);
  EXPECT_EQ(fight("Ann", 6, Log::ofFiveHeroes().meet(9410).hit(whole / 4).line(5, 6, healing).end(0)).progress, 0);
  EXPECT_EQ(splitPlaces(stage(6).named_hp)[1], 0) << "the part has fallen for good";
  EXPECT_EQ(fight("Ann", 6, Log::ofFiveHeroes().meet(9410).hit(10 * whole).end(0)).progress, 74) << "it isn't beaten";
  EXPECT_TRUE(fight("Bob", 6, Log::ofFiveHeroes().line(99, 36, "").end(1)).hasConquered);
  EXPECT_EQ(conquest.find("Bob")->supplies, rewards::supplies(1));
}

TEST_F(RunningConquestTest, WoundsThatAreStruckSideBySideAddUp) {
  conquer(3);
  const int whole = std::stoi(stage(6).named_hp);
  const auto strike = [&](int percent) {
    return read(Log::ofFiveHeroes().meet(9410).hit(whole / 100 * percent).end(0));
  };
  for (const char* who : {"Ann", "Bob"}) {
    conquest.fillPoints(who);
    conquest.begin(who, 6);
  }
  EXPECT_EQ(conquest.end("Ann", strike(60)).progress, 60);
  const RunningConquest::Outcome last = conquest.end("Bob", strike(45));
  EXPECT_TRUE(last.won && last.hasConquered);
  EXPECT_EQ(std::stoi(stage(6).named_hp), 0);
}

TEST_F(RunningConquestTest, TheLastBlowAtTheKingIsAPlayers) {
  for (const int id : {3, 6, 9, 12, 14, 15, 16}) conquer(id);
  for (const char* rival : {"Folio", "Doodle"}) conquest.enter(rival, true);
  conquest.giveSignal("Ann", 17, ConquestGameData::Help);
  conquest.passTime(conquest::gameTime - conquest.describe().records.size() * 60.0 - 60);
  EXPECT_EQ(stage(17).bossShare(), 1);
  EXPECT_FALSE(conquest.isWon());
  EXPECT_EQ(stage(17).play_count, 0) << "they have done what they can";
  conquest.fillPoints("Bob");
  conquest.begin("Bob", 17);
  conquest.end("Bob", read(Log::ofFiveHeroes().end(1)));
  EXPECT_TRUE(conquest.isWon());
}

TEST_F(RunningConquestTest, TheRoadLeadsToTheThrone) {
  EXPECT_EQ(refusal([&] { fight("Ann", 5, {}); }), Error::Locked);
  for (const int id : {3, 6, 9, 12, 14}) conquer(id);
  EXPECT_EQ(refusal([&] { fight("Ann", 16, {}); }), Error::Locked) << "one neighbour is missing";
  conquer(15);
  EXPECT_TRUE(stage(17).stage_lock);
  conquer(16);
  EXPECT_FALSE(conquest.isOver());
  conquer(17);
  EXPECT_TRUE(conquest.isWon());
  EXPECT_TRUE(conquest.isOver());
}

TEST_F(RunningConquestTest, PointsFuryAndTimeRunTheirCourse) {
  const auto lose = [&](const std::string& who) {
    conquest.begin(who, 1);
    conquest.end(who, read(Log::ofFiveHeroes()));
  };
  for (int i = 0; i < conquest::firstActionPoints; ++i) lose("Ann");
  EXPECT_EQ(conquest.describe().fury, conquest::firstFury + 3 * conquest::furyOfADefeat);
  EXPECT_EQ(refusal([&] { lose("Ann"); }), Error::NoActionPoint);
  EXPECT_EQ(conquest.describe().members[0].next_point, conquest::actionPointTime);
  EXPECT_EQ(conquest.priceOfPoints("Ann"), 5 * 10000);
  conquest.passTime(conquest::actionPointTime);
  lose("Ann");

  conquest.passTime(conquest::gameTime - conquest::actionPointTime - 10);
  conquest.begin("Bob", 1);
  conquest.passTime(60);
  EXPECT_EQ(refusal([&] { lose("Ann"); }), Error::ConquestOver);
  EXPECT_EQ(refusal([&] { conquest.priceOfPoints("Ann"); }), Error::ConquestOver);
  EXPECT_FALSE(conquest.isOver()) << "Bob still fights";
  conquest.setAway("Bob", true);
  conquest.passTime(59);
  EXPECT_FALSE(conquest.isOver()) << "he may come back";
  conquest.setAway("Bob", false);
  conquest.passTime(59);
  EXPECT_FALSE(conquest.isOver());
  EXPECT_TRUE(conquest.end("Bob", read(Log::ofFiveHeroes().end(0))).hasConquered);
  EXPECT_TRUE(conquest.isOver());
  EXPECT_FALSE(conquest.isWon());
}

TEST_F(RunningConquestTest, NobodyWaitsForWhoIsGone) {
  conquest.giveSignal("Ann", 1, ConquestGameData::Help);
  conquest.passTime(conquest::gameTime - 10);
  conquest.begin("Bob", 1);
  conquest.setAway("Bob", true);
  conquest.passTime(30);
  EXPECT_EQ(stage(1).play_count, 1);
  conquest.leave("Ann");
  EXPECT_EQ(stage(1).signal, ConquestGameData::None);
  conquest.passTime(30);
  EXPECT_EQ(stage(1).play_count, 0);
  EXPECT_TRUE(conquest.isOver());
}

TEST_F(RunningConquestTest, RivalsFightAlongAndFollowASignal) {
  conquest.enter("Folio", true);
  std::vector<int> fought;
  conquest.onRivalsBattle = [&](const std::string& who, const RunningConquest::Outcome& outcome) {
    EXPECT_EQ(who, "Folio");
    fought.push_back(outcome.stage);
  };
  conquest.giveSignal("Bob", 2, ConquestGameData::Help);
  conquest.giveSignal("Ann", 2, ConquestGameData::Battle);
  EXPECT_EQ(std::pair(stage(2).signal, stage(2).signal_number), std::pair(ConquestGameData::Help, 2)) << "the first";
  conquest.passTime(40);
  EXPECT_EQ(stage(2).play_count, 1);
  conquest.passTime(conquest::gameTime);
  EXPECT_EQ(fought.front(), 2);
  EXPECT_THAT(fought.size(), testing::AllOf(testing::Ge(5u), testing::Le(12u)));
  EXPECT_EQ(conquest.describe().records.size(), fought.size());
}
