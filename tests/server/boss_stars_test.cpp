// Three players fight the same boss, each in a battle of his own: they strike at random, leave, disconnect and return.
// Each must get the stars for his share of the damage, and their sum must be right.
#include <numeric>

#include "core/base/id_list.h"
#include "play_test.h"
#include "rules/raid_bosses.h"
#include "server/battle_report.h"
#include "server/community/running_conquest.h"

using engine::format;

namespace {

constexpr int boss = raidBoss::rubout, stageOfBoss = 6, stars = 30;
constexpr std::size_t parts = 3;
using HitPoints = std::vector<int>;

bool isAmong(const HitPoints& places, std::size_t place) {
  return std::ranges::find(places, int(place)) != places.end();
}

// A player's battle, as the client sees it.
struct Battle {
  bool isOn = false;
  HitPoints left, worn;  // hit points left and damage dealt: of the boss itself, then of its parts
  HitPoints torn;        // numbers of the parts that fell in this battle
};
struct Friend {
  std::string name;
  Battle battle = {};
  std::vector<double> damage = std::vector<double>(1 + parts);  // damage in all battles: to the boss, then to its parts
};

struct BossStarsTest : PlayTest {
  void strike(Friend& one, std::size_t place, int damage) const {
    Battle& battle = one.battle;
    const int taken = std::min(damage, battle.left[place]);
    battle.left[place] -= taken;
    battle.worn[place] += taken;
    one.damage[place] += taken;
    if (place == 0 || taken == 0 || battle.left[place] > 0) return;
    battle.torn.push_back(int(place));
    const int worth = std::min(whole[place], battle.left[0]);  // the fall of a part hurts the boss
    battle.left[0] -= worth;
    battle.worn[0] += worth;
  }

  // Returns the damage as clients report it, without what the boss itself has lost by the fall of parts.
  HitPoints damageBy(const Friend& one) const {
    HitPoints damage = one.battle.worn;
    for (const int part : one.battle.torn) damage[0] -= whole[std::size_t(part)];
    return damage;
  }

  void report(Friend& one, RunningConquest& party, bool isVictory) const {
    Battle& battle = one.battle;
    Log log = Log::ofFiveHeroes();
    for (std::size_t place = 0; place <= parts; ++place) {
      log.meet(boss + int(place));
      if (battle.worn[place] > 0) log.hit(battle.worn[place]);
      if (isVictory || isAmong(battle.torn, place)) log.fall(log.units - 1);
    }
    if (isVictory) log.end(1);
    party.end(one.name, *BattleReport::read(log.text, game->tables), damageBy(one));
    battle.isOn = false;
  }

  void act(Friend& one, RunningConquest& party) {
    if (!one.battle.isOn) {
      party.fillPoints(one.name);
      party.begin(one.name, stageOfBoss);
      one.battle = {.isOn = true, .left = splitPlaces(party.stage(stageOfBoss).named_hp), .worn = HitPoints(1 + parts)};
      return;
    }
    const int what = dice.between(0, 99);
    if (what < 60) strike(one, std::size_t(dice.between(0, parts)), dice.between(500, 6000));
    if (one.battle.left[0] == 0 || what >= 60) party.setDamage(one.name, damageBy(one));
    if (one.battle.left[0] == 0) return report(one, party, true);
    if (what == 98) report(one, party, false);
    if (what == 99) party.endUnreported(one.name);
    one.battle.isOn = what < 98;
  }

  Dice dice{3};
  HitPoints whole;
};

}  // namespace

TEST_F(BossStarsTest, StarsFollowDamage) {
  for (int round = 0; round < 100; ++round) {
    SCOPED_TRACE(round);
    RunningConquest party(game->tables, dice, 0);
    std::vector<Friend> friends{{"Ann"}, {"Bob"}, {"Cid"}};
    for (const Friend& one : friends) party.enter(one.name, false);
    party.begin("Ann", 3);
    party.end("Ann", *BattleReport::read(Log::ofFiveHeroes().end(0).text, game->tables));
    const int before = party.find("Ann")->stars;
    whole = splitPlaces(party.stage(stageOfBoss).named_hp);

    while (party.stage(stageOfBoss).progress < 100) act(friends[std::size_t(dice.between(0, 2))], party);
    for (Friend& one : friends)
      if (one.battle.isOn) report(one, party, false);

    int paid = -before, percent = 0;
    for (const Friend& one : friends) {
      double share = one.damage[0];
      for (std::size_t part = 1; part <= parts; ++part) {
        double byAll = 0;
        for (const Friend& each : friends) byAll += each.damage[part];
        if (byAll >= whole[part]) share += whole[part] * one.damage[part] / byAll;
      }
      EXPECT_NEAR(party.deedsAt(stageOfBoss).at(one.name), share / whole[0], 0.04) << one.name;
      paid += party.find(one.name)->stars;
      percent += party.percentAt(stageOfBoss, one.name);
    }
    EXPECT_EQ(paid, stars);
    EXPECT_EQ(percent, 100);
  }
}
