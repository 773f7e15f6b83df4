// Who wins which battle, from real ones; bench/career.cpp tells what that makes of a player's evenings. The argument is
// how often each battle is tried.
#include <filesystem>

#include "battle/chain/chain_attack.h"
#include "bench.h"
#include "data/player/user_record.h"
#include "fighter.h"
#include "heroes/hero/hero_book_view.h"
#include "server/rewards.h"

using namespace engine;

namespace {

constexpr double betweenBattles = 35;  // seconds for loading, the result, opening balls and upgrading
constexpr int sureStages = 2;
constexpr int islandLevel = 5;  // of the heroes, when the war island has opened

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

  void recommendedLevels() {
    for (const StageDataScript& stage : stages()) {
      double won = 0;
      for (int part = 1; part <= stage.SubStageCount; ++part)
        won += play(stage.ID, part, recommended(stage), part == stage.SubStageCount ? 2 * tries : tries).percent() /
               stage.SubStageCount;
      bench::figure(format("balance.parts_won_in_stage_{0}", stage.ID).c_str(), won, "%",
                    stage.ID <= sureStages ? ">=70" : "70..95");
    }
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

  // Bosses of raids must be open to chain attacks, as those of the stages are.
  void chains() {
    const Preparation veterans = prepared::allHeroes() +
                                 prepared::heroesAt(ChainAttack::leastRank, ChainAttack::leastRank) +
                                 prepared::lineup({1, 7, 9, 2, 5}) +
                                 [](Account& account) { account.l_chain_attack.at(LineupManager::SUMMON) = "1,2,9"; };
    int chained = 0;
    for (const SummonScript& boss : fighter.tables().summons) {
      fighter.raid(boss.id, 2, veterans);
      chained += bench::hasChained();
    }
    bench::figure("balance.raids_with_a_chain", 100.0 * chained / double(fighter.tables().summons.size()), "%", ">=50");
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
    trials.recommendedLevels();
    trials.challenges();
    trials.raids();
    trials.chains();
    trials.defence();
  }
  std::filesystem::remove_all(folder);
}
