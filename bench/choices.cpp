// Measures what the choice of a team decides, in random battles: duels between equally strong teams, the chapter's
// bosses at the recommended rank, and how long those and the raid bosses are kept from acting. Also finds the rank at
// which half of a level's challenges are won. bench_choices [BATTLES [FIRST_SEED [PROCESSES [KIND]]]]: KIND is "duels",
// "stages", "newcomers", "throwers", "raids" or "challenges"; without it, all are mixed. If KIND is a stage's number,
// prints what helps against its boss: a hint should ask for that. The tables behind the figures go to stderr, and with
// DIARY set each battle, too. Four thousand battles, and as many challenges, take some eight minutes on four cores.
#include <sys/wait.h>

#include <filesystem>
#include <iostream>
#include <map>
#include <numeric>
#include <sstream>

#include "battle/chain/chain_attack_controller.h"
#include "battle/chain/chain_attack_manager.h"
#include "battle/commands/command_manager.h"
#include "battle/units/stage_animation_handler.h"
#include "bench.h"
#include "data/player/user_record.h"
#include "data/tables/summon_script.h"
#include "fighter.h"

using namespace engine;

namespace {

constexpr int formations = 6, firstRealStage = 3;
constexpr int duelLevels[] = {10, 30, 50, 70}, lead = 10;  // ranks and techs; `lead`: advantage in unequal duels
constexpr int raidLevel = 40, raidGrade = 3;
constexpr int firstChallenger = 35, stepOfChallengers = 4;  // ranks and techs
// Heroes that knock enemies down. The first four are among those that new players choose from.
constexpr int throwers[] = {10, 7, 6, 1, 4, 13};

enum class Kind { Duel, UnequalDuel, Stage, NewcomersStage, ThrowersStage, Raid, Challenge };

struct Side {
  int formation = 0;
  std::vector<int> heroes;
};

// The result of a battle. Worker processes write it as a line of text.
struct Battle {
  int kind = 0, place = 0;            // the stage, the raid's boss, or the heroes' level in a duel
  int level = 0, rank = 0;            // only for challenges: level, and rank of the team
  bool won = false, chained = false;  // `chained`: there was a chain attack
  double seconds = 0, helpless = 0;   // `helpless`: share of the fight in which the boss can't act
  Side own, other;                    // `other` is only used for duels
};
void write(std::ostream& out, const Battle& battle) {
  out << battle.kind << ' ' << battle.place << ' ' << battle.level << ' ' << battle.rank << ' ' << battle.won << ' '
      << battle.chained << ' ' << battle.seconds << ' ' << battle.helpless;
  for (const Side* side : {&battle.own, &battle.other}) {
    out << ' ' << side->formation << ' ' << side->heroes.size();
    for (const int hero : side->heroes) out << ' ' << hero;
  }
  out << std::endl;
}
bool read(std::istream& in, Battle& battle) {
  in >> battle.kind >> battle.place >> battle.level >> battle.rank >> battle.won >> battle.chained >> battle.seconds >>
      battle.helpless;
  for (Side* side : {&battle.own, &battle.other}) {
    std::size_t count = 0;
    in >> side->formation >> count;
    side->heroes.resize(in ? count : 0);
    for (int& hero : side->heroes) in >> hero;
  }
  return bool(in);
}

// Measures the share of a fight in which the boss is knocked down, asleep, frightened or stunned. It counts from the
// first damage that the boss takes.
class BossWatch {
 public:
  void look() {
    const double now = gameClock().gameTime, passed = now - std::exchange(last, now);
    const auto& hub = bench::EndlessBattle::hub();
    if (hub.chainAttackManager && hub.chainAttackManager->isPlayingChainAttack) return;
    for (const BattleUnit& red : hub.unitController->redTeam) {
      if (!isBoss(red.Kind) || !red.IsActive() || red.IsDie()) continue;
      if (red.status->GetCurrentHP() >= red.status->GetBaseHP()) continue;
      const StageAnimationHandler& unit = *red.anihandler;
      fought += passed;
      if (unit.isKnocked() || unit.isDebuffAttack()) helpless += passed;
    }
  }
  double share() const { return fought > 0 ? helpless / fought : 0; }

 private:
  static bool isBoss(Unit::KIND kind) { return Unit::isMobKind(kind) && Unit::hasSkill3And4(kind); }

  double last = 0, fought = 0, helpless = 0;
};

class Arena {
 public:
  explicit Arena(const Path& folder) : fighter(RunMode::Headless, folder) {}

  Battle fight(int seed, std::string_view kind) {
    seedRandom(std::uint64_t(seed));
    fighter.server().dice = Dice(std::uint64_t(seed));
    constexpr std::string_view all[] = {"duels", "duels", "stages", "stages", "raids", "challenges"};
    if (kind.empty()) kind = all[std::size_t(seed) % std::size(all)];
    const int draw = randomInt(0, 10);
    if (kind == "duels") return duel(draw == 0);
    if (kind == "stages") return stage(draw < 2 ? Kind::ThrowersStage : draw < 4 ? Kind::NewcomersStage : Kind::Stage);
    if (kind == "newcomers") return stage(Kind::NewcomersStage);
    if (const auto id = parseInt(kind)) return stage(draw < 5 ? Kind::NewcomersStage : Kind::Stage, *id);
    if (kind == "challenges") return challenge();
    if (kind == "throwers") return draw < 7 ? stage(Kind::ThrowersStage) : raid();
    return raid();
  }

 private:
  Side drawSide() const {
    Side side{randomInt(0, formations), fighter.tables().heroes};
    Mathfx::Shuffle(side.heroes);
    side.heroes.resize(LineupManager::MEMBEM_MAX);
    bench::lineUp(side.heroes);
    return side;
  }
  static std::vector<HeroInfo> infos(const Side& side, int level) {
    std::vector<HeroInfo> heroes;
    for (const int id : side.heroes)
      heroes.push_back(
          {.id = id, .r = level, .t = level, .s = randomInt(0, 2), .i = StageUnitScript::GET(id)->default_item});
    return heroes;
  }

  // Fights a duel, and leaves it just before it would be reported.
  Battle duel(bool isUnequal) {
    const int level = duelLevels[randomInt(0, int(std::size(duelLevels)))];
    Battle battle{.kind = int(isUnequal ? Kind::UnequalDuel : Kind::Duel), .place = level};
    battle.own = drawSide(), battle.other = drawSide();
    const std::vector<HeroInfo> blue = infos(battle.own, level + isUnequal * lead);
    const std::vector<int>& ids = battle.own.heroes;
    HeroData::INIT(blue, {});
    LineupManager::Heroes team;
    for (const int id : ids) team.push_back(HeroData::GET(id));
    LineupManager& lineups = *LineupManager::Instance();
    const std::vector<std::string> chains(LineupManager::MAX, ChainAttackController::GetFirstChainAttackSet(team));
    lineups.Init(std::vector<int>(LineupManager::MAX, battle.own.formation), chains, ids, ids, ids, ids, ids, ids, ids,
                 ids);
    lineups.SetEnemyLineup(LineupManager::ENEMY::LEAGUE, "Ada", infos(battle.other, level), battle.other.formation,
                           "0,0,0");
    GameMaster::Instance()->Seed = std::to_string(randomInt(1, 1'000'000));
    GameMaster::Instance()->LoadScene(GameMaster::LEAGUE);
    fighter.awaitBattle();
    const double start = gameClock().gameTime;
    const auto hasEnded = [] { return CommandManager::Instance()->commandMode == CommandManager::CLIENT; };
    if (!fighter.app().runUntil(hasEnded, 2 * battleTimeLimit)) throw std::runtime_error("a duel without end");
    battle.seconds = gameClock().gameTime - start;
    battle.won = bench::EndlessBattle::hub().unitController->IsRedTeamAllDeath();
    return battle;
  }

  Preparation drawnTeam(const Side& side, int level) const {
    return bench::partyOf(side.heroes) + bench::outfitFor(level) + [formation = side.formation](PlayerState& account) {
      account.l_formation.assign(LineupManager::MAX, formation);
      for (HeroInfo& hero : account.hero_info) hero.s = randomInt(0, 2);
    };
  }
  // Returns a healer and four heroes who keep bosses on the ground.
  Side drawThrowers() const {
    Side side{randomInt(0, formations), {std::begin(throwers), std::end(throwers)}};
    Mathfx::Shuffle(side.heroes);
    side.heroes.resize(LineupManager::MEMBEM_MAX - 1);
    side.heroes.push_back(randomInt(0, 2) ? 5 : 16);
    return side;
  }

  Battle stage(Kind kind, int id = 0) {
    const auto& stages = fighter.tables().stages;
    const StageDataScript& stage =
        id != 0 ? stages.named(id) : stages[std::size_t(randomInt(firstRealStage - 1, int(stages.size())))];
    Battle battle{.kind = int(kind), .place = stage.ID};
    battle.own = kind == Kind::ThrowersStage ? drawThrowers() : drawSide();
    if (kind == Kind::NewcomersStage) battle.own = {0, bench::newcomersChoice()};
    BossWatch watch;
    const auto outcome =
        fighter.stage(stage.ID, stage.SubStageCount, drawnTeam(battle.own, std::stoi(stage.ChallengeValue.front())),
                      [&] { watch.look(); });
    battle.won = outcome.won, battle.seconds = outcome.seconds, battle.helpless = watch.share();
    return battle;
  }

  // Fights a challenge. The next team at this level has some ranks less after a victory, and more after a defeat.
  Battle challenge() {
    const auto& stages = fighter.tables().stages;
    const StageDataScript& stage = stages[std::size_t(randomInt(0, int(stages.size())))];
    const int level = randomInt(1, StageDataScript::CHALLENGE_MAX + 1);
    int& rank = challengers.try_emplace(level, firstChallenger).first->second;
    Battle battle{.kind = int(Kind::Challenge), .place = stage.ID, .level = level, .rank = rank};
    battle.own = {randomInt(0, formations), bench::newcomersChoice()};
    const auto outcome = fighter.stage(stage.ID, stage.progressAt(level), drawnTeam(battle.own, rank));
    battle.won = outcome.won, battle.seconds = outcome.seconds;
    rank = std::clamp(rank + (outcome.won ? -stepOfChallengers : stepOfChallengers), 1, 100);
    return battle;
  }

  Battle raid() {
    const auto& bosses = fighter.tables().summons;
    Battle battle{.kind = int(Kind::Raid), .place = bosses[std::size_t(randomInt(0, int(bosses.size())))].id};
    battle.own = drawThrowers();
    BossWatch watch;
    fighter.raid(battle.place, raidGrade, drawnTeam(battle.own, raidLevel), [&] { watch.look(); });
    battle.won = UserRecord::Instance()->GetSummonCoreHP() == 0, battle.chained = bench::hasChained();
    battle.helpless = watch.share();
    return battle;
  }

  bench::BattleDriver fighter;
  std::map<int, int> challengers;  // rank of the next team, by the challenge's level
};

// Fights in several processes, because each can run only one battle at a time.
std::vector<Battle> fightAll(const Path& folder, int battles, int first, int processes, std::string_view kind) {
  std::filesystem::create_directories(folder);
  for (int worker = 0; worker < processes; ++worker) {
    if (fork() != 0) continue;
    const Path own = folder / std::to_string(worker);
    folders().data = own;
    std::ofstream out(own.string() + ".txt");
    Arena arena(own);
    for (int seed = first + worker; seed < first + battles; seed += processes) write(out, arena.fight(seed, kind));
    std::_Exit(0);
  }
  while (wait(nullptr) > 0) continue;
  std::vector<Battle> all;
  for (int worker = 0; worker < processes; ++worker) {
    std::ifstream in(folder / (std::to_string(worker) + ".txt"));
    for (Battle battle; read(in, battle);) all.push_back(battle);
  }
  return all;
}

struct Share {
  double sum = 0;
  int count = 0;
  void add(double value) { sum += value, ++count; }
  double percent() const { return count ? 100 * sum / count : 0; }
};
// Percentages by name. They are printed on one line; the figures are the lowest and the highest.
struct Shares {
  std::map<std::string, Share> all;
  void tell(const char* title) const {
    std::fprintf(stderr, "%s:", title);
    for (const auto& [name, share] : all)
      std::fprintf(stderr, " %s %.0f (%d)", name.c_str(), share.percent(), share.count);
    std::fprintf(stderr, "\n");
  }
  double least() const {
    double least = 100;
    for (const auto& [name, share] : all) least = std::min(least, share.percent());
    return least;
  }
  double most() const {
    double most = 0;
    for (const auto& [name, share] : all) most = std::max(most, share.percent());
    return most;
  }
};

double total(const Shares& shares) {
  Share all;
  for (const auto& [name, share] : shares.all) all.sum += share.sum, all.count += share.count;
  return all.percent();
}

constexpr std::pair<Unit::FEATURE, const char*> roles[] = {
    {Unit::FEATURE::ATTACK, "attack"},     {Unit::FEATURE::DEFENCE, "defence"}, {Unit::FEATURE::BALANCE, "balance"},
    {Unit::FEATURE::RECOVERY, "recovery"}, {Unit::FEATURE::BUFF, "buff"},       {Unit::FEATURE::DEBUFF, "debuff"},
    {Unit::FEATURE::DISPEL, "dispel"}};

int countOf(const Side& side, Unit::FEATURE role) {
  return int(std::ranges::count_if(side.heroes, [&](int id) { return StageUnitScript::GET(id)->feature == role; }));
}
int shootersOf(const Side& side) {
  return int(std::ranges::count_if(side.heroes, [](int id) { return !StageUnitScript::GET(id)->IsMelee(); }));
}
std::string nameOf(int hero) { return StageUnitScript::GET(hero)->prefab; }

void addSide(Shares& heroes, Shares& withRole, Shares& formationsWon, const Side& side, bool won) {
  for (const int hero : side.heroes) heroes.all[nameOf(hero)].add(won);
  for (const auto& [role, name] : roles)
    withRole.all[std::string(countOf(side, role) ? "with " : "without ") + name].add(won);
  formationsWon.all[std::to_string(side.formation)].add(won);
}

void tellDuels(const std::vector<Battle>& battles) {
  Shares heroes, withRole, formationsWon, shooters, unequal;
  Share twoMoreShooters;
  for (const Battle& battle : battles) {
    if (battle.kind == int(Kind::UnequalDuel)) unequal.all[std::to_string(battle.place)].add(battle.won);
    if (battle.kind != int(Kind::Duel)) continue;
    for (const auto& [side, won] : {std::pair(battle.own, battle.won), std::pair(battle.other, !battle.won)}) {
      addSide(heroes, withRole, formationsWon, side, won);
      shooters.all[std::to_string(shootersOf(side))].add(won);
    }
    const int more = shootersOf(battle.own) - shootersOf(battle.other);
    if (std::abs(more) == 2) twoMoreShooters.add(battle.won == (more > 0));
  }
  heroes.tell("duels won by hero, %");
  withRole.tell("duels won by role");
  formationsWon.tell("duels won by formation");
  shooters.tell("duels won by shooters in the team");
  unequal.tell("duels won with ten ranks more, by rank");
  bench::figure("choices.duel_weakest_hero", heroes.least(), "%", ">=40");
  bench::figure("choices.duel_strongest_hero", heroes.most(), "%", "<=60");
  bench::figure("choices.duel_weakest_role", withRole.least(), "%", ">=40");
  bench::figure("choices.duel_strongest_role", withRole.most(), "%", "<=60");
  bench::figure("choices.duel_weakest_formation", formationsWon.least(), "%", ">=40");
  bench::figure("choices.duel_strongest_formation", formationsWon.most(), "%", "<=60");
  bench::figure("choices.duel_two_more_shooters", twoMoreShooters.percent(), "%", "<=70");
  bench::figure("choices.duel_ten_ranks_more", total(unequal), "%", ">=70");
}

void tellStages(const std::vector<Battle>& battles) {
  Shares heroes, withRole, formationsWon, stages, newcomers, helpless, thrown, raids, chained;
  for (const Battle& battle : battles) {
    const std::string place = std::to_string(battle.place);
    if (battle.kind == int(Kind::Raid)) raids.all[place].add(battle.helpless), chained.all[place].add(battle.chained);
    if (battle.kind == int(Kind::ThrowersStage)) thrown.all[place].add(battle.helpless);
    if (battle.kind == int(Kind::NewcomersStage)) newcomers.all[place].add(battle.won);
    if (battle.kind != int(Kind::Stage)) continue;
    addSide(heroes, withRole, formationsWon, battle.own, battle.won);
    stages.all[place].add(battle.won);
    helpless.all[place].add(battle.helpless);
  }
  heroes.tell("stage bosses beaten by hero, %");
  withRole.tell("stage bosses beaten by role");
  formationsWon.tell("stage bosses beaten by formation");
  stages.tell("stage bosses beaten by stage");
  newcomers.tell("the same, by a newcomer's choice");
  helpless.tell("helpless before any five, % of the fight");
  thrown.tell("helpless before four who throw them down");
  raids.tell("helpless raid bosses before the same");
  chained.tell("raids with a chain attack");
  const auto added = [&](const char* role) {
    return withRole.all[std::string("with ") + role].percent() - withRole.all[std::string("without ") + role].percent();
  };
  bench::figure("choices.bosses_beaten_by_any_five", total(stages), "%", ">=35");
  bench::figure("choices.bosses_beaten_by_newcomers", total(newcomers), "%", "50..80");
  bench::figure("choices.boss_weakest_hero", heroes.least(), "%", ">=20");
  bench::figure("choices.boss_strongest_hero", heroes.most(), "%", "<=70");
  bench::figure("choices.boss_healer_adds", added("recovery"), "points", "5..25");
  bench::figure("choices.boss_defender_adds", added("defence"), "points", "5..25");
  bench::figure("choices.boss_helpless_at_most", thrown.most(), "%", "<=33");
  bench::figure("choices.raid_boss_helpless_at_most", raids.most(), "%", "<=33");
  bench::figure("choices.raids_with_a_chain_at_least", chained.least(), "%", ">=50");
}

// Prints the victories by the number of heroes in a team with a property that a hint may ask for. It should help random
// teams and those of newcomers, who have few heroes to choose from.
void tellWhatHelps(const std::vector<Battle>& battles) {
  using Hero = StageUnitScript;
  constexpr std::pair<const char*, bool (*)(const Hero&)> requests[] = {
      {"of history", [](const Hero& hero) { return hero.race == Unit::RACE::HISTORY; }},
      {"of mythology", [](const Hero& hero) { return hero.race == Unit::RACE::MYTHOLOGY; }},
      {"of literature", [](const Hero& hero) { return hero.race == Unit::RACE::LITERATURE; }},
      {"women", [](const Hero& hero) { return hero.sex == Unit::SEX::WOMAN; }},
      {"close fighters", [](const Hero& hero) { return hero.IsMelee(); }},
      {"attackers", [](const Hero& hero) { return hero.feature == Unit::FEATURE::ATTACK; }},
      {"defenders", [](const Hero& hero) { return hero.feature == Unit::FEATURE::DEFENCE; }},
      {"healers", [](const Hero& hero) { return hero.feature == Unit::FEATURE::RECOVERY; }}};
  for (const auto& [name, isAsked] : requests) {
    for (const auto& [kind, team] :
         {std::pair(Kind::Stage, "any five"), std::pair(Kind::NewcomersStage, "newcomers")}) {
      Shares shares;
      for (const Battle& battle : battles) {
        if (battle.kind != int(kind)) continue;
        const auto asked = std::ranges::count_if(battle.own.heroes, [&](int id) { return isAsked(*Hero::GET(id)); });
        shares.all[std::to_string(asked)].add(battle.won);
      }
      shares.tell(format("{0}, by how many are {1}", team, name).c_str());
    }
  }
}

// Prints, for each level of challenges, the mean rank at which as many are won as lost. The first battles, which lead
// there, don't count.
void tellChallenges(const std::vector<Battle>& battles) {
  constexpr int onTheWay = 8;
  std::map<int, std::vector<int>> ranks;
  for (const Battle& battle : battles)
    if (battle.kind == int(Kind::Challenge)) ranks[battle.level].push_back(battle.rank);
  double before = 0, leastStep = 100, first = 0;
  std::fprintf(stderr, "rank that a level of challenges asks:");
  for (const auto& [level, all] : ranks) {
    const std::size_t from = std::min<std::size_t>(onTheWay, all.size() - 1);
    const double mean = std::accumulate(all.begin() + std::ptrdiff_t(from), all.end(), 0.0) / double(all.size() - from);
    std::fprintf(stderr, " %d: %.0f (%zu)", level, mean, all.size() - from);
    if (level > 1) leastStep = std::min(leastStep, mean - before);
    if (level == 1) first = mean;
    before = mean;
  }
  std::fprintf(stderr, "\n");
  bench::figure("choices.first_challenges_ask", first, "rank", ">=20");
  bench::figure("choices.next_challenges_ask_more", leastStep, "ranks", ">=1");
}

}  // namespace

int main(int count, char** arguments) {
  const auto argument = [&](int place, int usual) { return count > place ? std::atoi(arguments[place]) : usual; };
  const Path folder = std::filesystem::temp_directory_path() / ("bench-choices-" + std::to_string(getpid()));
  const std::string kind = count > 4 ? arguments[4] : "";
  const auto fight = [&](const std::string& of) {
    return fightAll(folder, argument(1, 4000), argument(2, 1), argument(3, 4), of);
  };
  const std::vector<Battle> battles = fight(kind);
  // Among the other battles there are too few challenges to tell one level from the next.
  const std::vector<Battle> challenges = kind.empty() ? fight("challenges") : battles;
  if (std::getenv("DIARY"))
    for (const Battle& battle : battles) write(std::cerr, battle);
  {
    folders().data = folder;
    const bench::BattleDriver tables(RunMode::Headless, folder);
    tellDuels(battles);
    tellStages(battles);
    tellChallenges(challenges);
    if (count > 4 && parseInt(arguments[4])) tellWhatHelps(battles);
  }
  std::filesystem::remove_all(folder);
}
