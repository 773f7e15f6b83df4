// Measures how many battles are won, by fighting real ones; bench/career.cpp shows what that means for a player's
// progress. The argument sets how often most battles are fought; some are fought more or less often. With 20, chance
// alone puts a figure beyond its goal now and then.
#include <filesystem>

#include "bench.h"
#include "data/player/chain_attack.h"
#include "data/player/user_record.h"
#include "data/tables/summon_script.h"
#include "fighter.h"

using namespace engine;

namespace {

constexpr double betweenBattles = 35;  // seconds for loading, the result, opening balls and upgrading
constexpr int sureStages = 2;
constexpr int islandLevel = 5;                      // level of the heroes when the war island opens
constexpr int repeatedStage = 8, raidGrade = 2;     // `losing` plays this stage, and raids of this grade
constexpr int stageOfChains = 14;                   // the first whose recommended rank allows chain attacks
constexpr int repeatersLead = 6, raidersLead = 26;  // ranks above the recommended one that are enough to win
constexpr double chipWorth = 100, ballWorth = 600;  // in gold

Preparation firstFive() {
  const std::vector<int> ids = bench::newcomersChoice();
  return prepared::heroes(ids) + prepared::lineup(ids) + prepared::heroesAt(0, 0);
}

Preparation grownTo(int level) { return firstFive() + bench::outfitFor(level); }
int recommended(const StageDataScript& stage, int challenge = 0) {
  return std::stoi(stage.ChallengeValue[std::size_t(challenge)]);
}

struct Tally {
  int tries = 0, wins = 0;
  double seconds = 0;

  void add(bench::BattleDriver::Outcome outcome) {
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
    for (int challenge = 1; challenge <= StageDataScript::CHALLENGE_MAX; ++challenge) {
      Tally tally;
      for (const StageDataScript& stage : stages())
        for (int i = 0; i < tries / 4; ++i)
          tally.add(fighter.stage(stage.ID, stage.progressAt(challenge), grownTo(recommended(stage, challenge))));
      bench::figure(format("balance.challenge_{0}_won", challenge).c_str(), tally.percent(), "%", ">=40");
    }
  }

  void raids() {
    Tally first;
    for (const SummonScript& boss : fighter.tables().summons) first.add(raid(boss.id));
    bench::figure("balance.raid_e_won_at_first_try", first.percent(), "%", ">=20");
  }

  // Compares what players earn per second by losing battles quickly and by winning them. Leaving battles isn't
  // measured, as it pays nothing, and in a defence nothing for the last round.
  void losing() {
    const auto world = [this] {
      GameMaster::Instance()->SelectedStageID = repeatedStage;
      fighter.fight([] { GameMaster::Instance()->SceneToWorld(true); });
    };
    const auto league = [this] { fighter.fight([] { GameMaster::Instance()->SceneToLeague(true); }); };
    const auto raid = [this] {
      fighter.ask([] { SummonInit::Request(raidGrade, {}); });
      fighter.fight([] { GameMaster::Instance()->SceneToSummon(true); });
    };
    const auto defence = [this] {
      fighter.beginDefence();
      while (!bench::showsResult() && fighter.playRound()) continue;
    };
    const std::tuple<const char*, MissionScript::KIND, std::function<void()>> modes[] = {
        {"stages", MissionScript::WORLD, world},
        {"the_league", MissionScript::LEAGUE, league},
        {"raids", MissionScript::SUMMON, raid},
        {"the_defence", MissionScript::DEFENCE, defence}};
    for (const auto& [mode, mission, battle] : modes) {
      const int level = recommended(fighter.tables().stages.named(repeatedStage)) +
                        (mission == MissionScript::SUMMON ? raidersLead : repeatersLead);
      const auto winners = [level] { return grownTo(level); };
      // Their tech brings them strong opponents in the league, which chooses them by the sum of rank and tech.
      const auto losers = [level] { return firstFive() + prepared::heroesAt(0, level); };
      const double winning = payOf(mission, winners, battle), losing = payOf(mission, losers, battle);
      bench::figure(format("balance.losing_{0}_pays", mode).c_str(), losing / winning, "x of winning", "<=1");
    }
  }

  // Bosses of raids must be open to chain attacks, as those of the stages are.
  void chains() {
    const Preparation veterans =
        prepared::allHeroes() + prepared::heroesAt(ChainAttack::leastRank, ChainAttack::leastRank) +
        prepared::lineup({1, 7, 9, 2, 5}) +
        [](PlayerState& account) { account.l_chain_attack.at(LineupManager::SUMMON) = "1,2,9"; };
    int chained = 0;
    for (const SummonScript& boss : fighter.tables().summons) {
      fighter.raid(boss.id, 2, veterans);
      chained += bench::hasChained();
    }
    bench::figure("balance.raids_with_a_chain", 100.0 * chained / double(fighter.tables().summons.size()), "%", ">=50");
  }

  // A chain attack must do more damage than a hero otherwise does to one enemy within a second, also if only the hero
  // who opens it has the rank for it.
  void chainAttacks() {
    const StageDataScript& stage = fighter.tables().stages.named(stageOfChains);
    const auto onlyOpeners = [](PlayerState& account) {
      for (HeroInfo& hero : account.hero_info)
        if (StageUnitScript::GET(hero.id)->chain_kind != Unit::CHAIN_KIND::FIRST) hero.r = ChainAttack::leastRank - 5;
    };
    for (const bool isWhole : {true, false}) {
      int chains = 0, strongest = 0;
      for (int i = 0; i < tries; ++i) {
        const Preparation team = grownTo(ChainAttack::leastRank);
        fighter.stage(stage.ID, stage.SubStageCount, isWhole ? team : team + onlyOpeners);
        const bench::Feats feats = bench::feats();
        chains += feats.chain > 0, strongest += feats.chain > feats.other;
      }
      bench::figure(isWhole ? "balance.chain_hurts_most" : "balance.lone_chain_hurts_most", 100.0 * strongest / chains,
                    "%", ">=90");
    }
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

  // Returns the pay in gold per second, with a share of the daily mission that counts such battles, won or lost.
  double payOf(MissionScript::KIND kind, const std::function<Preparation()>& party,
               const std::function<void()>& battle) {
    const MissionScript& mission = *std::ranges::find(fighter.tables().missions, kind, &MissionScript::Kind);
    double paid = 0, seconds = 0;
    for (int i = 0; i < tries; ++i) {
      fighter.logInWithNewAccount(party() + prepared::stagesCompleted(repeatedStage) + [](PlayerState& account) {
        for (auto& [boss, grade] : account.record_info.SummondRankList) grade = raidGrade - 1;
      });
      const double before = wealth(), start = gameClock().realTime;
      battle();
      fighter.ask([] {});
      paid += wealth() - before + double(mission.RewardGold) / mission.Goal;
      seconds += gameClock().realTime - start + betweenBattles;
    }
    return paid / seconds;
  }
  static double wealth() {
    const UserData& user = *UserData::Instance();
    return user.Gold + chipWorth * user.Chip + ballWorth * user.Ball;
  }

  Tally play(int stage, int part, int level, int times) {
    Tally tally;
    for (int i = 0; i < times; ++i) tally.add(fighter.stage(stage, part, level > 0 ? grownTo(level) : firstFive()));
    return tally;
  }

  bench::BattleDriver::Outcome raid(int boss) {
    const double start = gameClock().realTime;
    fighter.raid(boss, 1, grownTo(islandLevel));
    return {UserRecord::Instance()->GetSummonCoreHP() == 0, gameClock().realTime - start};
  }

  bench::BattleDriver fighter;
  const int tries;
};

}  // namespace

int main(int count, char** arguments) {
  const Path folder = std::filesystem::temp_directory_path() / ("bench-balance-" + std::to_string(getpid()));
  folders().data = folder;
  {
    Trials trials(folder, count > 1 ? std::atoi(arguments[1]) : 50);
    trials.neverUpgraded();
    trials.recommendedLevels();
    trials.challenges();
    trials.raids();
    trials.losing();
    trials.chains();
    trials.chainAttacks();
    trials.defence();
  }
  std::filesystem::remove_all(folder);
}
