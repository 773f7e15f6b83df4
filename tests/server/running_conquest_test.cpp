// The rules of a conquest, without sockets and screens.
#include "server/community/running_conquest.h"

#include <numeric>

#include "core/base/id_list.h"
#include "data/tables/summon_script.h"
#include "modes/war_island/conquest/conquest_script.h"
#include "play_test.h"
#include "rules/conquest.h"
#include "rules/errors.h"
#include "rules/raid_bosses.h"
#include "server/battle_report.h"
#include "server/rewards.h"

using raidBoss::overdue, raidBoss::rubout;

namespace {

// Returns a player's damage to the boss of his battle, as his client would report it, from the battle log alone.
BossFight::HitPoints bossDamage(const RunningConquest& game, const std::string& fighter, const BattleReport& report,
                                const GameTables& tables) {
  // The stage comes from the fighter's present place in the game, so this must be called before
  // his battle is ended. At a stage without a boss the result is empty.
  const int stage = game.stageOf(fighter), id = game.stage(stage).named_id;
  const BossFight* const boss = game.bossAt(stage);
  if (!boss) return {};
  const SummonScript* const row = tables.summons.find(id);
  // A boss without a row in the table of summons has no parts and is his own only unit. Index 0 is
  // the boss as a whole, the parts follow from 1, in the same order as the hit points.
  const std::vector<int> units = row ? row->units() : std::vector{id};
  const BossFight::HitPoints& whole = boss->whole();
  const BossFight::HitPoints left = boss->left();
  BossFight::HitPoints damage(whole.size());
  // A fallen boss yields all that was left of him in the first entry and zeros for the parts, so
  // that their hit points aren't counted a second time.
  if (report.fallen.contains(id)) {  // the parts have fallen with it
    damage.front() = left.front();
    return damage;
  }
  std::int64_t wounds = report.woundsOf(id);
  for (std::size_t part = 1; part < std::min(units.size(), whole.size()); ++part) {
    const bool hasFallen = report.fallen.contains(units[part]);
    // If a log shows 1000 hit points of direct damage and a part's fall, the boss's wounds are
    // 1000 plus the part's hit points. Taking the part off leaves the 1000, and the part itself is
    // reported in its own entry.
    if (hasFallen) wounds -= whole[part];  // the log contains what the boss itself has lost by that
    const std::int64_t worn = std::min<std::int64_t>(report.woundsOf(units[part]), whole[part]);
    // Healing can make the wounds in the log larger than the part, hence the limit above, or
    // smaller than what was left of it. Of a part with 100 hit points and 30 left, wounds of 20
    // count as 30 if it has fallen, and as 20 if it hasn't.
    damage[part] = std::max(int(worn), hasFallen ? left[part] : 0);
  }
  // The wounds can be below 0 here, when the boss was healed after a part had fallen or when the
  // log doesn't show what he lost by the fall.
  damage.front() = int(std::clamp<std::int64_t>(wounds, 0, whole.front()));
  return damage;
}

// Ann and Bob are in the game from the start, as players and not as rivals, so they are the first
// two members that describe() lists. Anyone else has to enter within a test.
struct RunningConquestTest : PlayTest {
  RunningConquestTest() {
    conquest.enter("Ann", false);
    conquest.enter("Bob", false);
  }

  BattleReport read(const Log& battle) const { return *BattleReport::read(battle.text, game->tables); }
  // The damage is worked out as an argument, while the player still stands at the stage, because
  // bossDamage finds the boss through him.
  RunningConquest::Outcome end(RunningConquest& party, const std::string& who, const BattleReport& report,
                               int foes = 0) const {
    return party.end(who, report, bossDamage(party, who, report, game->tables), foes);
  }
  // Filling the points first keeps a test from running out of them. The log is read only after
  // begin, so a test that expects a refusal can pass an empty one. Each fight moves the game's
  // clock by 60 seconds, which tests with time limits must take into account.
  RunningConquest::Outcome fight(const std::string& who, int stage, const Log& battle) {
    conquest.fillPoints(who);
    conquest.begin(who, stage);
    conquest.advanceTime(60);
    return end(conquest, who, read(battle));
  }
  // Reports the damage of the player's battle so far, as clients do: hit points taken from the boss and from its parts.
  void strike(const std::string& who, int boss, std::vector<int> parts = {}) {
    // The boss comes first and then his parts, as in bossDamage. The numbers are totals of the
    // battle and not additions, so repeating a call doesn't add damage.
    parts.insert(parts.begin(), boss);
    conquest.setDamage(who, parts);
  }
  // Wins a battle at a stage of any kind.
  void conquer(int stage) {
    const ConquestScript::StageKind kind = game->tables.conquest.named(stage).stage_kind;
    const bool isArena = kind == ConquestScript::CONTROL || kind == ConquestScript::NAMED;
    EXPECT_TRUE(fight("Ann", stage, Log::ofFiveHeroes().end(isArena ? 1 : 0)).hasConquered) << stage;
  }
  // Stages are numbered from 1, the list from 0.
  ConquestGameData::Stage stage(int id) const { return conquest.describe().stages.at(std::size_t(id - 1)); }
  // Returns a default Error if the deed isn't refused. Exceptions other than Refusal pass through
  // and fail the test.
  Error refusal(const std::function<void()>& deed) const {
    try {
      deed();
    } catch (const Refusal& refusal) {
      return refusal.error;
    }
    return Error();
  }

  // The game is built with these dice, so they must be declared before it. The fixed seed makes
  // the rivals' behaviour repeatable.
  Dice dice{5};
  RunningConquest conquest{game->tables, dice, 0};
};

}  // namespace

TEST_F(RunningConquestTest, StageProgressFromBattles) {
  EXPECT_EQ(fight("Ann", 1, Log::ofFiveHeroes().beat(101, 3).fall(0).fall(1).end(0)).progress, 3) << "those who stand";
  EXPECT_EQ(fight("Bob", 1, Log::ofFiveHeroes()).progress, 0) << "left before the end";
  // Five heroes stand, but after Ann's 3 only 2 of the stage's 5 steps are left, so the progress
  // is 2 and not 5.
  const RunningConquest::Outcome rest = fight("Bob", 1, Log::ofFiveHeroes().end(0));
  EXPECT_EQ(std::pair(rest.progress, rest.hasConquered), std::pair(2, true));
  EXPECT_EQ(refusal([&] { fight("Ann", 1, {}); }), Error::StageConquered);

  conquest.begin("Ann", 2);
  fight("Bob", 2, Log::ofFiveHeroes().end(0));
  // Taken after Ann has paid for her battle, so the last check of this block means that she gets
  // the point back.
  const ConquestGameData before = conquest.describe();
  end(conquest, "Ann", read(Log::ofFiveHeroes()));
  EXPECT_EQ(conquest.describe().fury, before.fury) << "who leaves a stage that another has conquered, loses nothing";
  EXPECT_EQ(conquest.describe().records.size(), before.records.size());
  EXPECT_EQ(conquest.describe().members[0].action_point, before.members[0].action_point + 1);

  conquest.begin("Ann", 3);
  fight("Bob", 3, Log::ofFiveHeroes().end(0));
  // Bob has conquered the stage in the meantime. Ann has beaten one of the 2 enemies that are
  // passed here, and is paid for that although her log has no end.
  const RunningConquest::Outcome help = end(conquest, "Ann", read(Log::ofFiveHeroes().beat(101)), 2);
  EXPECT_EQ(std::pair(help.won, help.stars), std::pair(true, 3)) << "half of the enemies, a third of the stars";

  const Log oneRound = Log::ofFiveHeroes().beat(foesOfStronghold(game->tables, 1));
  EXPECT_EQ(fight("Ann", 4, Log(oneRound).end(2)).progress, 2) << "it is held before the card after it";
  EXPECT_EQ(fight("Ann", 4, Log(oneRound).line(99, 35, "0,0").beat(101).end(0)).progress, 2) << "the next isn't";
  // Each of the five rounds is worth 2 of 10 steps. The two fights before have brought 2 each, so
  // a full victory adds the remaining 6.
  EXPECT_EQ(fight("Ann", 4, Log::ofFiveHeroes().end(1)).progress, 6) << "all five";

  RunningConquest patient(game->tables, dice, 0);
  patient.enter("Ann", false);
  // left is the number of rounds that remain after the battle; only the fifth battle, with 0 left,
  // may win the stage.
  for (int left = 4; left >= 0; --left) {
    patient.fillPoints("Ann");
    patient.begin("Ann", 4);
    EXPECT_EQ(end(patient, "Ann", read(Log(oneRound).end(2))).won, left == 0) << "round by round it falls, too";
  }
}

TEST_F(RunningConquestTest, BossKeepsDamageBetweenBattles) {
  conquer(3);
  // named_hp is a list that begins with the hit points of the whole boss. std::stoi stops at the
  // first character that isn't part of the number, so it reads just these, while splitPlaces reads
  // the parts as well.
  const int whole = std::stoi(stage(6).named_hp);
  const std::string healing = "4," + std::to_string(whole / 4);
  // Healing before the first hit has nothing to restore, so the quarter that is struck afterwards
  // counts in full. Two checks further on, the same healing comes after the hit and cancels it.
  const Log unneeded = Log::ofFiveHeroes().meet(rubout).line(5, 6, healing);
  EXPECT_EQ(fight("Ann", 6, Log(unneeded).hit(whole / 4).beat(rubout + 1).end(0)).progress, 25);
  // The fallen part lies within this quarter: bossDamage takes it off the boss's wounds, and the
  // game takes it off his hit points again when it falls.
  EXPECT_EQ(std::stoi(stage(6).named_hp), whole - whole / 4);
  EXPECT_EQ(fight("Ann", 6, Log::ofFiveHeroes().meet(rubout).hit(whole / 4).line(5, 6, healing).end(0)).progress, 0);
  EXPECT_EQ(splitPlaces(stage(6).named_hp)[1], 0) << "the part has fallen for good";
  // The damage is far more than what is left, but without a victory in the log the boss keeps the
  // last percent: 25 and 74 make 99.
  EXPECT_EQ(fight("Ann", 6, Log::ofFiveHeroes().meet(rubout).hit(10 * whole).end(0)).progress, 74) << "it isn't beaten";
  EXPECT_TRUE(fight("Bob", 6, Log::ofFiveHeroes().line(99, 36, "").end(1)).hasConquered);
  EXPECT_EQ(conquest.find("Bob")->supplies, rewards::supplies(1));
}

TEST_F(RunningConquestTest, HealedBossLosesFallenPartOnce) {
  conquer(3);
  const std::vector<int> hitPoints = splitPlaces(stage(6).named_hp);
  const int part = hitPoints[1];
  const std::string fall = "0," + std::to_string(part) + ",0,1,0", healing = "4," + std::to_string(part / 2);
  // The log takes the part's hit points from the boss and then heals half of them. Less the whole
  // part, his wounds are negative, which bossDamage turns into 0, so the boss loses the part's hit
  // points and nothing else.
  fight("Bob", 6,
        Log::ofFiveHeroes().meet(rubout).meet(rubout + 1).hit(part).fall(6).line(5, 7, fall).line(5, 6, healing));
  EXPECT_EQ(std::stoi(stage(6).named_hp), hitPoints[0] - part);
}

// `damage`: the players' damage in percent of the boss's hit points, in the order of their reports; `stars`: what each
// must get.
TEST_F(RunningConquestTest, SimultaneousDamageIsPaidByShare) {
  // The boss's 30 stars are divided by the sum of the damage, even if that is above 100 percent.
  // With 60 and 45 the sum is 105: Ann gets 30 * 60 / 105 = 17.1, so 17, and Bob 12.9, so 13.
  // Swapping the reports in the second case must change nothing.
  const struct {
    std::vector<std::pair<const char*, int>> damage;
    std::map<std::string, int> stars;
  } cases[] = {
      {{{"Ann", 60}, {"Bob", 45}}, {{"Ann", 17}, {"Bob", 13}}},
      {{{"Bob", 45}, {"Ann", 60}}, {{"Ann", 17}, {"Bob", 13}}},
      {{{"Ann", 100}, {"Bob", 50}}, {{"Ann", 20}, {"Bob", 10}}},
      {{{"Ann", 100}, {"Bob", 0}}, {{"Ann", 30}, {"Bob", 0}}},
      {{{"Bob", 40}, {"Ann", 40}, {"Cid", 40}}, {{"Ann", 10}, {"Bob", 10}, {"Cid", 10}}},
  };
  for (const auto& [damage, stars] : cases) {
    RunningConquest party(game->tables, dice, 0);
    for (const auto& [who, percent] : damage) party.enter(who, false);
    party.begin("Ann", 3);
    end(party, "Ann", read(Log::ofFiveHeroes().end(0)));
    // Ann's stars for opening the way at stage 3 must not count as pay for the boss.
    const int before = party.find("Ann")->stars, whole = std::stoi(party.stage(6).named_hp);
    // They all start before the first one reports; otherwise those who come later would be refused
    // at a beaten boss.
    for (const auto& [who, percent] : damage) party.begin(who, 6);
    for (const auto& [who, percent] : damage) {
      // Once the boss has fallen, a player who hasn't reported yet must still be at a stage, or
      // his report would have no battle to belong to.
      EXPECT_FALSE(party.stage(6).progress == 100 && party.find(who)->stage == 0);
      const RunningConquest::Outcome outcome =
          end(party, who, read(Log::ofFiveHeroes().meet(rubout).hit(whole / 100 * percent + 99).end(percent == 100)));
      EXPECT_TRUE(outcome.won || party.stage(6).progress < 100 || percent == 0);
    }
    EXPECT_EQ(party.stage(6).progress, 100);
    for (const auto& [who, due] : stars)
      EXPECT_EQ(party.find(who)->stars - (who == "Ann" ? before : 0), due) << who << damage.front().second;
  }
}

TEST_F(RunningConquestTest, BossFallsOnceEndedBattlesAddUp) {
  conquer(3);
  conquest.enter("Cid", false);
  const int before = conquest.find("Ann")->stars, whole = std::stoi(stage(6).named_hp);
  const int part = splitPlaces(stage(6).named_hp)[1];
  conquest.fillPoints("Ann");
  for (const char* who : {"Ann", "Bob", "Cid"}) conquest.begin(who, 6);
  // A part's hit points are left out of the boss's own damage, as in bossDamage, so both numbers
  // together make 60 percent.
  strike("Ann", whole / 10 * 6 - part, {part});
  strike("Bob", whole / 10 * 3);
  EXPECT_EQ(stage(6).bossShare(), 100) << "their battles go on";
  // Damage in a running battle isn't taken off the boss's share while the player is connected, but
  // it is as soon as he is away: 100 - 30 = 70.
  conquest.setAway("Bob", true);
  EXPECT_EQ(stage(6).bossShare(), 70) << "his report may never come";
  conquest.setAway("Bob", false);
  strike("Bob", whole / 10 * 3);
  conquest.endUnreported("Bob");
  EXPECT_EQ(stage(6).bossShare(), 70) << "the same damage";
  // Bob's 30 percent are settled now, and his second battle starts at 0.
  conquest.begin("Bob", 6);

  const Log withPart = Log::ofFiveHeroes().meet(rubout).hit(whole / 10 * 6).meet(rubout + 1).hit(part).fall(6);
  EXPECT_FALSE(end(conquest, "Ann", read(withPart)).won);
  // 100 percent less Bob's 30 and Ann's 60. Her log contains the part's fall within the 60, so it
  // isn't taken off again.
  EXPECT_EQ(stage(6).bossShare(), 10);
  EXPECT_EQ(splitPlaces(stage(6).named_hp)[1], 0);
  const RunningConquest::Outcome last =
      end(conquest, "Bob", read(Log::ofFiveHeroes().meet(rubout).hit(whole / 10 + 9)));
  EXPECT_TRUE(last.won && last.hasConquered) << "though his heroes fell";
  EXPECT_EQ(stage(6).progress, 100);
  EXPECT_EQ(std::stoi(stage(6).named_hp), 0);
  EXPECT_TRUE(conquest.find("Ann")->last.won) << "she has just left";
  // Cid was at the boss when he fell but has done no damage, so the battle counts neither as won
  // nor as lost.
  EXPECT_TRUE(end(conquest, "Cid", read(Log::ofFiveHeroes())).isVoid);
  // Ann has done 60 percent and gets 18 of 30 stars; Bob's two battles make 40 percent and 12
  // stars.
  EXPECT_EQ(conquest.find("Ann")->stars - before, 18);
  EXPECT_EQ(conquest.find("Bob")->stars, 12);
}

TEST_F(RunningConquestTest, LastBlowPaysNoExtraStars) {
  conquest.enter("Cid", false);
  fight("Ann", 1, Log::ofFiveHeroes().fall(0).fall(1).end(0));
  for (const char* who : {"Bob", "Cid"}) conquest.begin(who, 1);
  for (const char* who : {"Bob", "Cid"}) end(conquest, who, read(Log::ofFiveHeroes().end(0)));
  // The 3 stars for a done mission are taken off, as they don't depend on the share. Ann has
  // brought 3 of 5 steps and gets 6 stars; Bob and Cid fought for the same last 2 steps and share
  // the other 4, though Bob reported first.
  for (const auto& [who, stars] : {std::pair("Ann", 6), {"Bob", 2}, {"Cid", 2}})
    EXPECT_EQ(conquest.find(who)->stars - 3 * conquest.find(who)->last.hasDoneMission, stars) << who;

  conquer(3);
  const int part = splitPlaces(stage(6).named_hp)[1], whole = std::stoi(stage(6).named_hp);
  const Log half = Log::ofFiveHeroes().meet(rubout).meet(rubout + 1).hit(part / 2);
  // Damage to a part is remembered, but the whole boss loses hit points only when the part falls.
  EXPECT_EQ(fight("Bob", 6, half).done, 0) << "the whole boss has lost nothing yet";
  // Extends a copy of the first log with the fall. Bob's half and this half use up the part, and
  // the boss then loses all of its hit points at once, of which each of the two is credited with
  // half.
  const Log fall = Log(half).fall(6).line(5, 7, "0," + std::to_string(part) + ",0,1,0");
  EXPECT_NEAR(fight("Cid", 6, fall).done, 0.5 * part / whole, 0.001) << "the other half is Bob's";
  EXPECT_NEAR(1 - conquest.leftOf(6), 1.0 * part / whole, 0.001);
  EXPECT_NEAR(stage(6).bossShare(), 100 - 100 * part / whole, 1);
}

TEST_F(RunningConquestTest, PartTornOffByTwoCountsOnce) {
  conquer(3);
  const int before = conquest.find("Ann")->stars, whole = std::stoi(stage(6).named_hp);
  const int part = splitPlaces(stage(6).named_hp)[2];
  conquest.fillPoints("Ann");
  for (const char* who : {"Ann", "Bob"}) conquest.begin(who, 6);
  const std::string fall = "0," + std::to_string(part) + ",0,1,0";
  // Both logs show the same part falling, along with 1000 hit points of direct damage. The second
  // report must add its own 1000 but not the part again, hence 2000 and one part below.
  const Log battle = Log::ofFiveHeroes().meet(rubout).hit(1000).line(5, 7, fall).meet(rubout + 2).hit(part).fall(6);
  for (const char* who : {"Ann", "Bob"}) end(conquest, who, read(battle));
  EXPECT_EQ(std::stoi(stage(6).named_hp), whole - part - 2000);
  EXPECT_NEAR(1 - conquest.leftOf(6), (part + 2000.0) / whole, 0.001);
  EXPECT_NEAR(conquest.find("Bob")->stars, conquest.find("Ann")->stars - before, 1);
}

TEST_F(RunningConquestTest, PartFallsByCombinedDamage) {
  conquer(3);
  const std::vector<int> hitPoints = splitPlaces(stage(6).named_hp);
  // One player's 60 percent doesn't break the part, two make 120 and do.
  const Log most = Log::ofFiveHeroes().meet(rubout).meet(rubout + 1).hit(hitPoints[1] / 10 * 6);
  for (const char* who : {"Ann", "Bob"}) {
    conquest.fillPoints(who);
    conquest.begin(who, 6);
  }
  end(conquest, "Ann", read(most));
  EXPECT_EQ(std::stoi(stage(6).named_hp), hitPoints[0]);
  end(conquest, "Bob", read(most));
  EXPECT_EQ(splitPlaces(stage(6).named_hp)[1], 0);
  EXPECT_EQ(std::stoi(stage(6).named_hp), hitPoints[0] - hitPoints[1]);
  // The credit is divided by what each has done to the part, so equal damage means half of the
  // part each, not 60 percent.
  for (const char* who : {"Ann", "Bob"})
    EXPECT_NEAR(conquest.deedsAt(6).at(who), 0.5 * hitPoints[1] / hitPoints[0], 0.001) << who;

  conquest.enter("Cid", false);
  for (const char* who : {"Ann", "Bob", "Cid"}) {
    conquest.fillPoints(who);
    conquest.begin(who, 6);
  }
  const int left = std::stoi(stage(6).named_hp), worn = hitPoints[2] / 10 * 6;
  end(conquest, "Ann", read(Log::ofFiveHeroes().meet(rubout).meet(rubout + 2).hit(worn)));
  end(conquest, "Cid", read(Log::ofFiveHeroes().meet(rubout).hit(left / 2)));
  EXPECT_LT(stage(6).progress, 100);
  // Cid's and Bob's direct hits leave about 100 hit points. Ann's and Bob's 60 percent break the
  // part, and its hit points, taken off the boss, use up that rest.
  end(conquest, "Bob", read(Log::ofFiveHeroes().meet(rubout).hit(left / 2 - 100).meet(rubout + 2).hit(worn)));
  EXPECT_EQ(stage(6).progress, 100) << "the part's fall was the last blow";
}

TEST_F(RunningConquestTest, FallenPartIsPaidByDamage) {
  conquer(3);
  const int before = conquest.find("Ann")->stars;
  const std::vector<int> hitPoints = splitPlaces(stage(6).named_hp);
  const int whole = hitPoints[0], parts = std::accumulate(hitPoints.begin() + 1, hitPoints.end(), 0);
  conquest.enter("Cid", false);
  fight("Cid", 6, Log::ofFiveHeroes().meet(rubout).meet(rubout + 1).hit(10));
  for (const char* who : {"Ann", "Bob"}) {
    conquest.fillPoints(who);
    conquest.begin(who, 6);
  }
  strike("Bob", whole / 10, {0, 0, 10});
  // Ann strikes a fifth of the whole boss and each part in full, so her deeds are 0.2 plus the
  // parts' share. Cid's 10 hit points on the first part are too few to change that noticeably, and
  // earn him no star.
  strike("Ann", whole / 5, {hitPoints.begin() + 1, hitPoints.end()});
  conquest.endUnreported("Ann");
  const double done = 0.2 + 1.0 * parts / whole;
  EXPECT_NEAR(conquest.deedsAt(6).at("Ann"), done, 0.001);
  conquest.advanceTime(60);
  // Calls the game directly, without damage from bossDamage, so that it has to rely on what Bob's
  // client has struck and on his victory.
  conquest.end("Bob", read(Log::ofFiveHeroes().end(1)));
  EXPECT_NEAR(conquest.find("Ann")->stars - before, 30 * done, 1);
  // However the parts are divided, the boss pays 30 stars in total, apart from Bob's mission.
  EXPECT_EQ(conquest.find("Ann")->stars - before + conquest.find("Bob")->stars -
                3 * conquest.find("Bob")->last.hasDoneMission,
            30);
  EXPECT_EQ(conquest.find("Cid")->stars, 0);
}

TEST_F(RunningConquestTest, LateReportKeepsStageConquered) {
  conquer(3);
  const std::vector<int> hitPoints = splitPlaces(stage(6).named_hp);
  conquest.enter("Folio", true);
  conquest.fillPoints("Ann");
  conquest.begin("Ann", 6);
  conquest.setAway("Ann", true);
  conquest.giveSignal("Bob", 6, ConquestGameData::Help);
  // The limit of 900 seconds ends the loop if the rival doesn't win; the check below then fails.
  for (int i = 0; i < 900 && stage(6).progress < 100; ++i) conquest.advanceTime(1);
  conquest.setAway("Ann", false);
  end(conquest, "Ann", read(Log::ofFiveHeroes().meet(rubout).hit(50'000)));
  EXPECT_EQ(stage(6).progress, 100) << "a rival has beaten the boss";

  // Because the boss himself falls in this log, bossDamage reports nothing for the parts. No part
  // counts as torn off, and so Ann's half of one earns nothing.
  const Log fall =
      Log::ofFiveHeroes().meet(rubout).hit(hitPoints[0]).fall(5).meet(rubout + 1).fall(6).meet(rubout + 2).fall(7);
  RunningConquest party(game->tables, dice, 0);
  for (const char* who : {"Ann", "Bob"}) party.enter(who, false);
  party.begin("Ann", 3);
  end(party, "Ann", read(Log::ofFiveHeroes().end(0)));
  for (const char* who : {"Ann", "Bob"}) party.begin(who, 6);
  end(party, "Ann", read(Log::ofFiveHeroes().meet(rubout).meet(rubout + 1).hit(hitPoints[1] / 2)));
  end(party, "Bob", read(fall));
  EXPECT_EQ(party.deedsAt(6).at("Ann"), 0) << "the part fell with the whole boss, before whose end Bob has left";
}

TEST_F(RunningConquestTest, RecentBossFightersShareVictory) {
  conquer(3);
  const int whole = std::stoi(stage(6).named_hp);
  const Log part = Log::ofFiveHeroes().meet(rubout).hit(whole / 100 * 30);
  conquest.enter("Cid", false);
  fight("Cid", 6, part);
  // Together with the 60 seconds within Bob's fight, Cid's report is 120 seconds old when the boss
  // falls, while Bob's has just come in.
  conquest.advanceTime(60);
  fight("Bob", 6, part);
  for (const char* who : {"Dan", "Eve", "Fay"}) {
    conquest.enter(who, false);
    conquest.begin(who, 6);
    end(conquest, who, read(Log::ofFiveHeroes().meet(rubout).hit(whole / 100)));
    // The three have reported 1 percent each and are in a new battle at the same boss when he
    // falls.
    conquest.begin(who, 6);
  }
  // Eve is left out on purpose: without damage in her running battle she wins at once through her
  // earlier one, while Dan and Fay win when their running battles end.
  for (const char* who : {"Dan", "Fay"}) strike(who, whole / 100);
  conquest.begin("Ann", 6);
  EXPECT_TRUE(end(conquest, "Ann", read(Log::ofFiveHeroes().end(1))).hasConquered);
  EXPECT_EQ(conquest.find("Dan")->victories, 0) << "he wins the battle in which he is";
  EXPECT_EQ(conquest.find("Eve")->victories, 1);
  EXPECT_TRUE(conquest.find("Bob")->last.won);
  EXPECT_FALSE(conquest.find("Cid")->last.won) << "that was long ago";
  for (const char* who : {"Dan", "Eve"}) {
    strike(who, whole / 5);  // as clients do before they receive the boss's fall
    EXPECT_TRUE(end(conquest, who, read(Log::ofFiveHeroes().meet(rubout).hit(whole / 5))).won) << who;
    // Eve has already been given this victory, so her late report must not add a second one.
    EXPECT_EQ(conquest.find(who)->victories, 1) << who << ", for one boss";
  }
  conquest.endUnreported("Fay");
  EXPECT_EQ(conquest.find("Fay")->victories, 1) << "who vanishes in the moment of the fall has won, too";
}

TEST_F(RunningConquestTest, DisconnectedFighterIsPaid) {
  // These seven stages open the way to the king at stage 17. Number 13, another boss, stays
  // unbeaten, so that a second fight can go on beside the king's.
  for (const int id : {3, 6, 9, 12, 14, 15, 16}) conquer(id);
  const int whole = std::stoi(stage(17).named_hp), before = conquest.find("Ann")->stars;
  for (const char* who : {"Ann", "Bob"}) {
    conquest.fillPoints(who);
    conquest.begin(who, 17);
  }
  conquest.enter("Cid", false);
  conquest.begin("Cid", 13);
  strike("Cid", std::stoi(stage(13).named_hp) / 10 * 4 + 9);
  strike("Ann", whole / 10 * 6);
  for (const char* who : {"Ann", "Cid"}) conquest.setAway(who, true);
  EXPECT_FALSE(conquest.isWon());
  // Ann's 60 percent count although she is away, so Bob's 40 finish the king, and the game needn't
  // wait, as nobody who is still fighting is connected.
  end(conquest, "Bob", read(Log::ofFiveHeroes().meet(overdue).hit(whole / 10 * 4 + 9)));
  EXPECT_TRUE(conquest.isWon());
  EXPECT_TRUE(conquest.isOver());
  conquest.advanceTime(1);
  // Seven stages and the king.
  EXPECT_EQ(conquest.find("Ann")->victories, 8) << "with the king";
  // The king pays 40 stars: 24 for Ann's 60 percent and 16 for Bob's 40. Cid gets 40 percent of
  // the 30 for the other boss, though that one still stands when the game ends.
  EXPECT_EQ(conquest.find("Ann")->stars - before, 24);
  EXPECT_EQ(conquest.find("Bob")->stars, 16);
  EXPECT_EQ(conquest.find("Cid")->stars, 12) << "at another boss";
  EXPECT_TRUE(conquest.find("Cid")->hasResult);
  EXPECT_EQ(conquest.gainOf("Cid").stars, 12);
}

TEST_F(RunningConquestTest, UnreportedBossVictoryCounts) {
  for (const int id : {3, 6, 9, 12, 14, 15, 16}) conquer(id);
  conquest.begin("Bob", 13);
  strike("Bob", std::stoi(stage(13).named_hp));
  conquest.setAway("Bob", true);
  // All hit points are struck, yet 1 percent stays until it is settled that no report will come;
  // endUnreported does that here, and the end of the game does it below.
  EXPECT_EQ(stage(13).bossShare(), 1) << "his report may still come";
  conquest.endUnreported("Bob");
  EXPECT_EQ(stage(13).progress, 100);
  EXPECT_EQ(conquest.find("Bob")->stars, 30);

  conquest.begin("Bob", 17);
  strike("Bob", std::stoi(stage(17).named_hp));
  conquest.setAway("Bob", true);
  conquest.advanceTime(conquest::gameTime);
  EXPECT_TRUE(conquest.isWon()) << "he hasn't come back before the end";
}

TEST_F(RunningConquestTest, BeatenBossCantBeFoughtAgain) {
  for (const int id : {3, 6, 9, 12, 14, 15, 16}) conquer(id);
  for (const auto& [boss, error] : {std::pair(13, Error::StageConquered), {17, Error::ConquestOver}}) {
    conquest.begin("Bob", boss);
    strike("Bob", std::stoi(stage(boss).named_hp));
    // The old battle was never reported, but the damage alone beats the boss when the player tries
    // to start again. The king's fall ends the whole game, hence the other error.
    EXPECT_EQ(refusal([&] { conquest.begin("Bob", boss); }), error);
  }
}

TEST_F(RunningConquestTest, RivalsGetNoStarsForKing) {
  for (const int id : {3, 6, 9, 12, 14, 15, 16}) conquer(id);
  for (const char* rival : {"Folio", "Doodle", "Vellum"}) conquest.enter(rival, true);
  conquest.fillPoints("Bob");
  conquest.begin("Bob", 17);
  // The seven battles have taken 60 seconds each and left one record each, so this moves the clock
  // to 60 seconds before the end, while Bob's battle still runs.
  conquest.advanceTime(conquest::gameTime - double(conquest.describe().records.size()) * 60 - 60);
  EXPECT_EQ(stage(17).bossShare(), 40) << "the rest is for the players";
  conquest.leave("Folio");  // stars aren't kept for a rival who has left, either
  end(conquest, "Bob", read(Log::ofFiveHeroes().end(1)));
  EXPECT_TRUE(conquest.isWon());
  // Bob gets the king's 40 stars in full, though the rivals have done 60 percent of the damage.
  EXPECT_EQ(conquest.find("Bob")->stars, 40);
}

// Players who are still in battle when the king falls have some seconds to report, so that their damage counts.
TEST_F(RunningConquestTest, EndWaitsForRunningBattles) {
  for (const int id : {3, 6, 9, 12, 14, 15, 16}) conquer(id);
  const int whole = std::stoi(stage(17).named_hp);
  for (const char* who : {"Cid", "Dan"}) conquest.enter(who, false);
  for (const char* who : {"Ann", "Bob", "Cid"}) {
    conquest.fillPoints(who);
    conquest.begin(who, 17);
  }
  end(conquest, "Ann", read(Log::ofFiveHeroes().end(1)));
  EXPECT_TRUE(conquest.isWon());
  EXPECT_FALSE(conquest.shareOf(*conquest.find("Dan")).won) << "he hasn't fought";
  // Bob and Cid are still in battle.
  EXPECT_FALSE(conquest.isOver());
  EXPECT_EQ(refusal([&] { conquest.priceOfPoints("Ann"); }), Error::ConquestOver) << "they would be paid for nothing";
  const RunningConquest::Outcome called = end(conquest, "Bob", read(Log::ofFiveHeroes().meet(overdue).hit(whole / 2)));
  EXPECT_TRUE(called.won);
  EXPECT_GT(called.stars, 5);
  EXPECT_FALSE(conquest.isOver());
  conquest.advanceTime(60);
  EXPECT_TRUE(conquest.isOver());
  // Ann's victory counts as the whole king and Bob's damage as half, so Bob gets 40 * 50 / 150 =
  // 13.3 stars.
  EXPECT_EQ(conquest.find("Bob")->stars, 13) << "a third of the king's 40, as Cid has done no damage";
}

// The server only stores the shares after changes, in case it stops.
TEST_F(RunningConquestTest, SharesOnlyGrowByChanges) {
  conquer(3);
  conquest.advanceTime(conquest::gameTime - conquest.played() - 10);
  conquest.begin("Bob", 1);  // the game's end waits for him
  rewards::Conquest stored;
  // Steps of a tenth of a second lead from 10 seconds before the end of the time to 10 seconds
  // after it, so a share that changes at that moment is noticed.
  for (int changes = 0; conquest.played() < conquest::gameTime + 10; conquest.advanceTime(0.1)) {
    const rewards::Conquest share = conquest.shareOf(*conquest.find("Ann"));
    // std::exchange returns the old count and stores the new one, so the copy is renewed only when
    // the count has moved. A share that changes without it makes the next comparison fail.
    if (std::exchange(changes, conquest.changes()) != conquest.changes()) stored = share;
    ASSERT_EQ(stored, share) << conquest.played();
  }
  EXPECT_EQ(stored.stages, 1);
}

// The line of a player can be silent for a while before the server counts it as lost.
TEST_F(RunningConquestTest, EndPaysDamageThatWasNeverReported) {
  for (const int id : {3, 6, 9, 12, 14, 15, 16}) conquer(id);
  for (const char* who : {"Ann", "Bob"}) {
    conquest.fillPoints(who);
    conquest.begin(who, 17);
  }
  const int before = conquest.find("Ann")->stars;
  // Bob is never set away and never reports. Ann's victory counts 100 and his damage 60, so the
  // king's 40 stars are divided into 25 and 15.
  strike("Bob", std::stoi(stage(17).named_hp) / 10 * 6);
  end(conquest, "Ann", read(Log::ofFiveHeroes().end(1)));
  for (int second = 0; second < 15; ++second) conquest.advanceTime(1);
  EXPECT_TRUE(conquest.isOver());
  EXPECT_EQ(conquest.find("Ann")->stars - before, 25);
  EXPECT_EQ(conquest.find("Bob")->stars, 15);
}

TEST_F(RunningConquestTest, RivalsMakeWayForPlayers) {
  conquest.enter("Folio", true);
  conquest.giveSignal("Bob", 2, ConquestGameData::Help);
  conquest.advanceTime(12);
  ASSERT_EQ(conquest.find("Folio")->stage, 2);
  conquest.begin("Ann", 2);
  conquest.advanceTime(30);
  EXPECT_THAT(conquest.find("Folio")->stage, testing::AllOf(testing::Ne(2), testing::Ne(0))) << "he looks for another";
  // Folio, the third to enter, has started two battles but paid for one: the one he gave up for
  // Ann is free.
  EXPECT_EQ(conquest.describe().members[2].action_point, conquest::firstActionPoints - 1);
  // Ann still finds the 5 steps of the stage, so the rival's interrupted battle has brought no
  // progress.
  EXPECT_EQ(end(conquest, "Ann", read(Log::ofFiveHeroes().end(0))).progress, 5);
}

TEST_F(RunningConquestTest, StagesUnlockUpToThrone) {
  EXPECT_EQ(refusal([&] { fight("Ann", 5, {}); }), Error::Locked);
  for (const int id : {3, 6, 9, 12, 14}) conquer(id);
  EXPECT_EQ(refusal([&] { fight("Ann", 16, {}); }), Error::Locked) << "one neighbour is missing";
  conquer(15);
  // Stage 17 stays locked until 16 is conquered too, and 16 in turn has needed both 14 and 15.
  EXPECT_TRUE(stage(17).stage_lock);
  conquer(16);
  EXPECT_FALSE(conquest.isOver());
  conquer(17);
  EXPECT_TRUE(conquest.isWon());
  EXPECT_TRUE(conquest.isOver());
}

// For each task a report that just fulfils it, and one that just misses it.
TEST_F(RunningConquestTest, ExtraTaskConditions) {
  const BattleReport victory = read(Log::ofFiveHeroes().end(0)), withALoss = read(Log::ofFiveHeroes().fall(0).end(0));
  // Changes one count in a copy of the victory, so that a wrong result can only come from that
  // count.
  const auto with = [&](int BattleReport::* count, int value) {
    BattleReport report = victory;
    report.*count = value;
    return report;
  };
  const struct {
    int mission;
    BattleReport done, missed;
  } cases[] = {
      {1, with(&BattleReport::seconds, 40), with(&BattleReport::seconds, 41)},
      {2, with(&BattleReport::seconds, 60), with(&BattleReport::seconds, 61)},
      {3, with(&BattleReport::deaths, 0), with(&BattleReport::deaths, 1)},
      {4, with(&BattleReport::deaths, 1), with(&BattleReport::deaths, 2)},
      {5, with(&BattleReport::skills, 10), with(&BattleReport::skills, 9)},
      {6, victory, withALoss},
  };
  for (const auto& [mission, done, missed] : cases) {
    EXPECT_TRUE(StageStars::isDone(mission, done)) << mission;
    EXPECT_FALSE(StageStars::isDone(mission, missed)) << mission;
  }
}

TEST_F(RunningConquestTest, ActionPointsFuryAndTime) {
  const auto lose = [&](const std::string& who) {
    conquest.begin(who, 1);
    end(conquest, who, read(Log::ofFiveHeroes()));
  };
  for (int i = 0; i < conquest::firstActionPoints; ++i) lose("Ann");
  // The points from the start allow 3 defeats, and each one adds to the fury.
  EXPECT_EQ(conquest.describe().fury, conquest::firstFury + 3 * conquest::furyOfADefeat);
  EXPECT_EQ(refusal([&] { lose("Ann"); }), Error::NoActionPoint);
  // The battles here take no game time, so the wait for the next point is still at its full
  // length.
  EXPECT_EQ(conquest.describe().members[0].next_point, conquest::actionPointTime);
  EXPECT_EQ(conquest.priceOfPoints("Ann"), 5 * 10000);
  conquest.advanceTime(conquest::actionPointTime);
  lose("Ann");

  // With the wait above, the clock now stands 10 seconds before the end. Bob hasn't fought yet,
  // and his points have stopped at the maximum.
  conquest.advanceTime(conquest::gameTime - conquest::actionPointTime - 10);
  EXPECT_EQ(conquest.describe().members[1].action_point, conquest::mostActionPoints);
  // A battle that starts before the end may go on after it, and keeps the game open for its
  // player, while new battles and points are refused.
  conquest.begin("Bob", 1);
  conquest.advanceTime(60);
  EXPECT_EQ(refusal([&] { lose("Ann"); }), Error::ConquestOver);
  EXPECT_EQ(refusal([&] { conquest.priceOfPoints("Ann"); }), Error::ConquestOver);
  EXPECT_FALSE(conquest.isOver()) << "Bob still fights";
  conquest.setAway("Bob", true);
  conquest.advanceTime(59);
  EXPECT_FALSE(conquest.isOver()) << "he may come back";
  // His return stops the count of his absence; otherwise the next 59 seconds would end the game
  // without him.
  conquest.setAway("Bob", false);
  conquest.advanceTime(59);
  EXPECT_FALSE(conquest.isOver());
  EXPECT_TRUE(end(conquest, "Bob", read(Log::ofFiveHeroes().end(0))).hasConquered);
  EXPECT_TRUE(conquest.isOver());
  EXPECT_FALSE(conquest.isWon());
}

TEST_F(RunningConquestTest, EndIgnoresDisconnectedPlayers) {
  conquest.giveSignal("Ann", 1, ConquestGameData::Help);
  conquest.advanceTime(conquest::gameTime - 10);
  conquest.begin("Bob", 1);
  conquest.setAway("Bob", true);
  // The clock is now 20 seconds past the end, but Bob has been away for only 30 seconds. After 30
  // more his place is given up and the game is over; the test above shows that 59 aren't enough.
  conquest.advanceTime(30);
  EXPECT_EQ(stage(1).play_count, 1);
  conquest.leave("Ann");
  EXPECT_EQ(stage(1).signal, ConquestGameData::None);
  conquest.advanceTime(30);
  EXPECT_EQ(stage(1).play_count, 0);
  EXPECT_TRUE(conquest.isOver());
}

TEST_F(RunningConquestTest, SignalEndsWithBattleOrNextSignal) {
  // The order matters: the signal of the second kind outlasts Ann's battle, so it still stands at
  // stage 1 when she gives the next one after the loop.
  for (const auto kind : {ConquestGameData::Help, ConquestGameData::Battle}) {
    conquest.giveSignal("Ann", 1, kind);
    conquest.begin("Ann", 1);
    EXPECT_EQ(stage(1).signal, kind);
    end(conquest, "Ann", read(Log::ofFiveHeroes()));
    EXPECT_EQ(stage(1).signal, kind == ConquestGameData::Help ? ConquestGameData::None : kind);
  }
  conquest.giveSignal("Ann", 2, ConquestGameData::Battle);
  EXPECT_EQ(stage(1).signal, ConquestGameData::None) << "each player has one signal";
}

TEST_F(RunningConquestTest, RivalsFollowSignals) {
  conquest.enter("Folio", true);
  std::vector<int> fought;
  conquest.onRivalsBattle = [&](const std::string& who, const RunningConquest::Outcome& outcome) {
    EXPECT_EQ(who, "Folio");
    fought.push_back(outcome.stage);
  };
  conquest.giveSignal("Bob", 2, ConquestGameData::Help);
  conquest.giveSignal("Ann", 2, ConquestGameData::Battle);
  // Two signals at one stage are counted together, but the kind of the earlier one is shown.
  EXPECT_EQ(std::pair(stage(2).signal, stage(2).signal_number), std::pair(ConquestGameData::Help, 2)) << "the first";
  conquest.advanceTime(40);
  EXPECT_EQ(stage(2).play_count, 1);
  // A full game time more lets the rival finish his last battle, so that the numbers below are
  // final.
  conquest.advanceTime(conquest::gameTime);
  EXPECT_EQ(fought.front(), 2);
  // How many battles fit in depends on the dice, hence a range. No player has fought, so the
  // records must be the rival's battles, one for each.
  EXPECT_THAT(fought.size(), testing::AllOf(testing::Ge(5u), testing::Le(12u)));
  EXPECT_EQ(conquest.describe().records.size(), fought.size());
}
