// What the chapter asks of a player, from real battles: who wins them, how long they take, and what they pay for.
// The argument is how often each battle is tried.
#include <filesystem>

#include "bench.h"
#include "data/player/user_record.h"
#include "fighter.h"
#include "heroes/hero/hero_book_view.h"
#include "heroes/hero/hero_upgrade_script.h"
#include "server/rewards.h"

using namespace engine;

namespace {

constexpr double betweenBattles = 35;  // seconds for loading, the result, opening balls and upgrading
constexpr int sureStages = 2;
constexpr int islandLevel = 5;  // of the heroes, when the war island has opened
constexpr int partySize = LineupManager::MEMBEM_MAX;

// One of each pair that a newcomer chooses from.
Preparation firstFive() {
  constexpr int pairs[][2] = {{1, 10}, {7, 9}, {3, 6}, {2, 8}, {5, 16}};
  std::vector<int> ids;
  for (const auto& pair : pairs) ids.push_back(pair[randomInt(0, 2)]);
  return prepared::heroes(ids) + prepared::lineup(ids) + prepared::heroesAt(0, 0);
}

// Rank and tech alike, and a plain mod in each slot that is open.
Preparation grownTo(int level) {
  return firstFive() + prepared::heroesAt(level, level) + [=](Account& account) {
    constexpr std::pair<int HeroInfo::*, int> mods[] = {
        {&HeroInfo::m0, 102}, {&HeroInfo::m1, 104}, {&HeroInfo::m2, 106}, {&HeroInfo::m3, 103}, {&HeroInfo::m4, 108}};
    for (HeroInfo& hero : account.hero_info)
      for (int slot = 0; slot < HeroData::MOD_MAX && HeroBookView::IsModSlotOpen(slot, level); ++slot)
        hero.*mods[slot].first = mods[slot].second;
  };
}
int recommended(const StageDataScript& stage, int challenge = 0) {
  return std::stoi(stage.ChallengeValue[std::size_t(challenge)]);
}

struct Tally {
  int tries = 0, wins = 0;
  double seconds = 0;

  void add(bench::Fighter::Outcome outcome) {
    ++tries, wins += outcome.won, seconds += outcome.seconds + betweenBattles;
  }
  double percent() const { return 100.0 * wins / tries; }
  double secondsAWin() const { return seconds / std::max(wins, 1); }
};

// What a party owns, and what bringing it to a level takes of that.
struct Purse {
  int gold = 0, chips = 0, level = 0;

  void add(const Goods& goods, const rewards::Luck& luck) {
    gold += goods.gold, chips += goods.chip;
    for (int i = 0; i < goods.ball; ++i) add(rewards::ball(luck), luck);
  }
  bool buy(int wanted) {
    const int goldPrice = partySize * HeroUpgradeScript::GOODS_FOR_RANK(level, wanted);
    const int chipPrice = partySize * HeroUpgradeScript::GOODS_FOR_TECH(level, wanted);
    if (goldPrice > gold || chipPrice > chips) return false;
    gold -= goldPrice, chips -= chipPrice, level = wanted;
    return true;
  }
  int spareRanks() const {
    int rank = level;
    while (HeroUpgradeScript::GOODS_FOR_RANK(level, rank + 1) <= gold / partySize) ++rank;
    return rank - level;
  }
};

class Trials {
 public:
  Trials(const Path& folder, int count) : fighter(RunMode::Headless, folder), tries(count) {}

  void neverUpgraded() {
    bench::figure("balance.first_battle_won", play(1, 1, 0, 4 * tries).percent(), "%", ">=100");
    const auto stops = [&](const StageDataScript& stage) {
      return play(stage.ID, stage.SubStageCount, 0, 2 * tries).wins == 0;
    };
    const auto last = std::ranges::find_if(stages(), stops);
    bench::figure("balance.never_upgraded_stopped_at", double(last - stages().begin() + 1), "stage", "<=5");
  }

  // The player keeps to the recommended level, and repeats an earlier stage until it is paid for. Other modes, missions
  // and gifts are left out.
  void chapter() {
    const Account newcomer = newAccount("", fighter.tables());
    Purse purse{newcomer.gold, newcomer.chip};
    double seconds = 0, longest = 0;
    int spareRanks = 0;
    for (const StageDataScript& stage : stages()) {
      double stretch = earn(purse, stage), won = 0;
      spareRanks = std::max(spareRanks, purse.spareRanks());
      for (int part = 1; part <= stage.SubStageCount; ++part) {
        const Tally tally = play(stage.ID, part, purse.level, part == stage.SubStageCount ? 2 * tries : tries);
        won += tally.percent() / stage.SubStageCount;
        stretch += tally.secondsAWin();
        longest = std::max(longest, stretch);
        seconds += std::exchange(stretch, 0);
        purse.add(rewards::stageBattle(luck, stage, 0, true).AddGold(rewards::goldOfFirstWin(stage, 0)), luck);
      }
      bench::figure(format("balance.parts_won_in_stage_{0}", stage.ID).c_str(), won, "%",
                    stage.ID <= sureStages ? ">=70" : "70..95");
    }
    bench::figure("balance.chapter", seconds / 3600, "hours", "3..6");
    bench::figure("balance.longest_stretch", longest / 60, "minutes", "<=20");
    bench::figure("balance.gold_to_spare", spareRanks, "ranks", "<=5");
  }

  void challenges() {
    for (const int challenge : {1, 2}) {
      Tally tally;
      for (const StageDataScript& stage : stages())
        for (int i = 0; i < 2; ++i)
          tally.add(
              fighter.stage(stage.ID, stage.SubStageCount + 1 + challenge, grownTo(recommended(stage, challenge))));
      bench::figure(format("balance.challenge_{0}_won", challenge).c_str(), tally.percent(), "%", ">=50");
    }
  }

  // A lost stage or round pays nothing, and neither does leaving. A lost raid pays a little, the more the higher its
  // grade: so the first grade is set against the second, lost at once.
  void raids() {
    Tally first;
    for (const SummonScript& boss : fighter.tables().summons) first.add(raid(boss.id));
    bench::figure("balance.raid_e_won_at_first_try", first.percent(), "%", ">=20");
    const int boss = fighter.tables().summons.front().id;
    const double winning = rewards::summonBattle(luck, boss, 1, true).gold / (first.seconds / first.tries);
    const double losing = rewards::summonBattle(luck, boss, 2, false).gold / betweenBattles;
    bench::figure("balance.losing_raids_pays", losing / winning, "x of winning", "<=1");
  }

  void defence() {
    constexpr int runs = 3;
    int rounds = 0;
    for (int i = 0; i < runs; ++i) {
      fighter.beginDefence(0, grownTo(islandLevel));
      while (!bench::showsResult() && fighter.playRound()) continue;
      rounds += UserRecord::Instance()->TotalDefenceRound;
    }
    bench::figure("balance.first_defence", double(rounds) / runs, "rounds", ">=3");
  }

 private:
  const Rows<StageDataScript>& stages() const { return fighter.tables().stages; }

  Tally play(int stage, int part, int level, int times) {
    Tally tally;
    for (int i = 0; i < times; ++i) tally.add(fighter.stage(stage, part, level > 0 ? grownTo(level) : firstFive()));
    return tally;
  }

  // Seconds of repeats before the stage. They are fought two stages back, where the boss is no longer a risk.
  double earn(Purse& purse, const StageDataScript& stage) {
    if (purse.buy(recommended(stage))) return 0;
    const StageDataScript& before = stages().named(std::max(stage.ID - 2, 1));
    const double aRepeat = play(before.ID, before.SubStageCount + 1, purse.level, tries / 2 + 1).secondsAWin();
    double seconds = 0;
    for (; !purse.buy(recommended(stage)); seconds += aRepeat)
      purse.add(rewards::stageBattle(luck, before, 0, true), luck);
    return seconds;
  }

  bench::Fighter::Outcome raid(int boss) {
    const double start = gameClock().realTime;
    fighter.raid(boss, 1, grownTo(islandLevel));
    return {UserRecord::Instance()->GetSummonCoreHP() == 0, gameClock().realTime - start};
  }

  bench::Fighter fighter;
  const int tries;
  Dice dice{1};
  const rewards::Luck luck{fighter.tables(), dice};
};

}  // namespace

int main(int count, char** arguments) {
  const Path folder = std::filesystem::temp_directory_path() / ("bench-balance-" + std::to_string(getpid()));
  folders().data = folder;
  {
    Trials trials(folder, count > 1 ? std::atoi(arguments[1]) : 20);
    trials.neverUpgraded();
    trials.chapter();
    trials.challenges();
    trials.raids();
    trials.defence();
  }
  std::filesystem::remove_all(folder);
}
