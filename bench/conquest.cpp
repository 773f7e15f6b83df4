// Simulates whole conquests at a grade's recommended rank: the server's rules, real battles for the players, with the
// equipment that is usual by then, and computer players as the server simulates them. bench_conquest [CONQUESTS
// [FIRST_SEED]]: plays so many with one player, with two and with three; computer players fill the party up to three.
// GRADE=0 to 5 keeps to one grade. With PAUSE=50 the players take 50 seconds between battles, and meet a more furious
// king. With DIARY set, prints each battle.
#include <filesystem>

#include "bench.h"
#include "core/base/id_list.h"
#include "fighter.h"
#include "modes/war_island/conquest/conquest_game_manager.h"
#include "modes/war_island/conquest/conquest_party_manager.h"
#include "modes/war_island/conquest/conquest_script.h"
#include "rules/conquest.h"
#include "server/account.h"
#include "server/battle_report.h"
#include "server/community/running_conquest.h"
#include "server/rewards.h"

using namespace engine;

namespace {

constexpr double patience = 700;
constexpr double longestStep = 3;  // seconds until a battle is reported whose stage others have conquered
constexpr int usualMembers = 3;    // computer players fill the party up to this number

double setting(const char* name, double usual) {
  const char* const value = std::getenv(name);
  return value ? std::atof(value) : usual;
}
// Seconds between two battles, for the result, the map and the loading.
double betweenBattles() { return setting("PAUSE", 25); }
bool isDiary() { return std::getenv("DIARY"); }

struct Player {
  std::string nickname;
  double next = 10;      // second of the conquest at which the battle ends, or else the next one begins
  std::string log = {};  // log of the whole battle, which is fought in advance; empty between battles
  int stage = 0;         // of the battle
  // Damage to the boss, as the client has reported it in the battle, by seconds since its beginning.
  std::map<double, std::string> damage = {};
};

struct Summary {
  int played = 0, won = 0;
  double earliestEnd = conquest::gameTime, gold = 0, seconds = 0, stages = 0, battles = 0;
};

// Sums of the players' battles on one stage.
struct Trials {
  int fought = 0, lost = 0;
  double fury = 0, seconds = 0;
};
using Way = std::map<int, Trials>;

// Returns the part of a battle's log up to `seconds`.
std::string logUntil(const std::string& log, double seconds) {
  constexpr int framesASecond = 100;
  std::string known;
  for (const std::string_view line : HelperCommand::linesOf(log)) {
    const std::optional<CommandPacket> packet = HelperCommand::buildCommandPacket(line);
    if (packet && packet->frameCount > seconds * framesASecond) break;
    known.append(line).push_back(':');
  }
  return known;
}

class Conquests {
 public:
  explicit Conquests(const Path& folder) : arena_(RunMode::Headless, folder) {}

  void play(int grade, int players, int seed, Summary& summary, Way& way) {
    seedRandom(std::uint64_t(seed));
    Dice dice{std::uint64_t(seed)};
    RunningConquest game(arena_.tables(), dice, grade);
    ConquestPartyManager::Instance()->rank = grade;
    const int level = conquest::levelByGrade.at(std::size_t(grade));
    std::vector<Player> party;
    for (int i = 0; i < players; ++i) {
      const std::string name = format("P{0}x{1}", seed, ++accounts_);
      (prepared::rich() + bench::drawnParty(level, level) + bench::outfitFor(level)).applyAt(arena_.server(), name);
      party.push_back({name, 10.0 + 5 * i});
      game.enter(name, false);
    }
    for (int i = players; i < usualMembers; ++i) game.enter(format("Rival {0}", i), true);
    game.onRivalsBattle = [&](const std::string& who, const RunningConquest::Outcome& outcome) {
      tell(game, who, outcome);
    };

    while (!game.isOver()) {
      Player& player = *std::ranges::min_element(party, {}, &Player::next);
      if (player.next > game.played()) {
        game.advanceTime(std::min(player.next - game.played(), longestStep));
        reportDecided(game, party, way);
        continue;
      }
      if (player.log.empty()) {
        begin(game, player);
        continue;
      }
      end(game, player, way);
      reportDecided(game, party, way);
    }
    ++summary.played;
    summary.won += game.isWon();
    summary.earliestEnd = std::min(summary.earliestEnd, game.played());
    summary.seconds += game.played();
    summary.stages += game.conquered();
    const RunningConquest::Member& first = *game.find(party.front().nickname);
    summary.battles += first.battles;
    Dice luck{1};
    summary.gold +=
        rewards::conquest({arena_.tables(), luck}, {grade, first.stars, game.conquered(), game.isWon()}).gold;
    if (isDiary())
      std::fprintf(stderr, "== grade %d, %d players, seed %d: %s after %.0f s, %d conquered, fury %d\n", grade, players,
                   seed, game.isWon() ? "WON" : "lost", game.played(), game.conquered(), game.describe().fury);
  }

 private:
  static void tell(const RunningConquest& game, const std::string& who, const RunningConquest::Outcome& outcome) {
    if (isDiary())
      std::fprintf(stderr, "%5.0f %s at %d: %s, progress +%d, stars +%d%s%s\n", game.played(), who.c_str(),
                   outcome.stage, outcome.won ? "won" : "lost", outcome.progress, outcome.stars,
                   outcome.hasDoneMission ? ", mission" : "", outcome.hasConquered ? ", CONQUERED" : "");
  }

  // Reports the battles for stages that are already decided, as the client does. Their players fight on until the end.
  void reportDecided(RunningConquest& game, std::vector<Player>& party, Way& way) const {
    for (Player& one : party) {
      if (one.log.empty() || !(game.isWon() || game.leftOf(one.stage) <= 0)) continue;
      one.log = logUntil(one.log, game.played() - game.find(one.nickname)->since);
      end(game, one, way);
    }
  }

  // Returns the damage that a player has done to a boss until `then`.
  static BossFight::HitPoints damageBy(const RunningConquest& game, const Player& player, double then) {
    const auto later = player.damage.upper_bound(then - game.find(player.nickname)->since);
    return later == player.damage.begin() ? BossFight::HitPoints() : splitPlaces(std::prev(later)->second);
  }

  // Chooses the open stage with the highest number that isn't too hard yet, or the king's if it is open. Stages of the
  // kind CONTROL are left out, because they take long.
  static int choose(const ConquestGameData& game) {
    std::vector<const ConquestGameData::Stage*> open;
    int conquered = 0;
    for (const ConquestGameData::Stage& stage : game.stages) {
      const ConquestScript& row = *ConquestScript::GET(stage.id);
      conquered += stage.progress >= row.goal();
      if (stage.stage_lock || stage.progress >= row.goal() || row.stage_kind == ConquestScript::CONTROL) continue;
      if (stage.play_count == 0 || row.isBossStage()) open.push_back(&stage);
    }
    if (open.empty()) return 0;
    if (open.back()->id == int(game.stages.size())) return open.back()->id;
    const auto isHard = [&](const ConquestGameData::Stage* stage) { return stage->id > 5 + 3 * conquered / 2; };
    while (open.size() > 1 && isHard(open.back())) open.pop_back();
    return open.back()->id;
  }

  void end(RunningConquest& game, Player& player, Way& way) const {
    const int fury = game.describe().fury;
    const BattleReport report = *BattleReport::read(std::exchange(player.log, {}), arena_.tables());
    const RunningConquest::Outcome outcome = game.end(player.nickname, report, damageBy(game, player, game.played()));
    Trials& trials = way[outcome.stage];
    ++trials.fought;
    trials.lost += !outcome.won;
    trials.fury += fury;
    trials.seconds += report.seconds;
    tell(game, player.nickname, outcome);
    if (isDiary())
      std::fprintf(stderr, "      %d s, %d skills, %d fell, %d boxes, fury %d\n", report.seconds, report.skills,
                   report.deaths, report.supplyBoxes, fury);
    player.next += betweenBattles();
  }

  void begin(RunningConquest& game, Player& player) {
    const ConquestGameData state = game.describe();
    const int stage = choose(state);
    const auto own = std::ranges::find(state.members, player.nickname, &ConquestGameData::Member::nickname);
    if (stage == 0 || own->action_point == 0 || game.played() >= conquest::gameTime) {
      player.next = game.played() + 5;
      return;
    }
    game.begin(player.nickname, stage);
    player.stage = stage;
    arena_.logIn(player.nickname);
    ConquestGameManager& client = *ConquestGameManager::Instance();
    client.ConquestStart();
    client.Update(state);
    client.SelectStageId = stage;
    GameMaster::Instance()->SceneToConquest();
    arena_.awaitBattle();
    const double start = gameClock().realTime;
    player.damage.clear();
    client.damage.clear();
    const auto isOver = [&] {
      if (!client.damage.empty()) player.damage[gameClock().realTime - start] = client.damage;
      return bench::showsResult();
    };
    if (ConquestScript::GET(stage)->stage_kind == ConquestScript::CONTROL)
      while (!bench::showsResult() && arena_.playRound()) continue;
    else if (!arena_.app().runUntil(isOver, patience))
      throw std::runtime_error("a battle without end");
    player.next = game.played() + gameClock().realTime - start;
    player.log = UIDataManager::Instance()->battleLog;
  }

  bench::BattleDriver arena_;
  int accounts_ = 0;
};

}  // namespace

int main(int count, char** arguments) {
  const int each = count > 1 ? std::atoi(arguments[1]) : 72, first = count > 2 ? std::atoi(arguments[2]) : 1;
  const Path folder = std::filesystem::temp_directory_path() / ("bench-conquest-" + std::to_string(getpid()));
  folders().data = folder;
  {
    Conquests conquests(folder);
    Way way;
    for (const int players : {1, 2, 3}) {
      Summary all;
      for (int i = 0; i < each; ++i)
        conquests.play(int(setting("GRADE", i % int(conquestGrades.size()))), players, first + i, all, way);
      constexpr std::array parties{"alone", "of_two", "of_three"};
      const std::string name = format("battle.conquest_{0}_", parties.at(std::size_t(players - 1)));
      // The aim is 40 to 60 %. With 72 conquests, chance moves the figure by up to six points.
      bench::figure((name + "won").c_str(), 100.0 * all.won / all.played, "%", ">=34 <=66");
      bench::figure((name + "earliest_end").c_str(), all.earliestEnd, "s", ">=300");
      bench::figure((name + "gold").c_str(), all.gold / all.seconds * 60, "a minute", ">=1");
      if (isDiary())
        std::fprintf(stderr, "%.1f stages, %.1f battles a player\n", all.stages / all.played, all.battles / all.played);
    }
    // The king falls after several battles; before him, no stage may be much harder than its neighbours.
    for (const auto& [stage, trials] : way)
      bench::figure(format("battle.conquest_stage_{0}_lost", stage).c_str(), 100.0 * trials.lost / trials.fought, "%",
                    stage == ConquestScript::CONQUEST_STAGE_MAX() ? "<=95" : "<=40");
    const Trials& king = way[ConquestScript::CONQUEST_STAGE_MAX()];
    bench::figure("battle.conquest_kings_fury", king.fury / std::max(king.fought, 1), "%", ">=20");
  }
  std::filesystem::remove_all(folder);
}
