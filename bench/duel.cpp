// Fights duels between random line-ups, without drawing them: every one must come to an end.
#include <filesystem>

#include "battle/chain/chain_attack_controller.h"
#include "battle/commands/command_manager.h"
#include "bench.h"
#include "core/base/mathfx.h"
#include "crowd.h"
#include "engine/scene/clock.h"

using namespace engine;

namespace {

constexpr float patience = 600;  // seconds; twice the time limit, as slow motion takes longer
// The upper bound of randomInt() is excluded, so formations 0 to 5 are drawn.
constexpr int formations = 6;

// Lists all heroes at the given level, shuffles them and keeps the first MEMBEM_MAX. The table
// must hold at least that many, or resize() would add empty entries.
std::vector<HeroInfo> drawTeam(int level) {
  std::vector<HeroInfo> heroes;
  for (const TableRow<StageUnitScript>& row : StageUnitScript::GET_LIST())
    if (row->kind == Unit::KIND::HERO)
      heroes.push_back({.id = row->id, .r = level, .t = level, .s = randomInt(0, 2), .i = row->default_item});
  Mathfx::Shuffle(heroes);
  heroes.resize(LineupManager::MEMBEM_MAX);
  return heroes;
}

// Both sides get the same level, from 1 to 69, so that neither wins by rank alone. The teams are
// drawn separately and may share heroes.
void drawBothSides() {
  const int level = randomInt(1, 70);
  const std::vector<HeroInfo> blue = drawTeam(level);
  std::vector<int> ids;
  for (const HeroInfo& hero : blue) ids.push_back(hero.id);
  // Must come before HeroData::GET() below, which looks up the heroes of this team.
  HeroData::INIT(blue, {});
  LineupManager::Heroes team;
  for (const int id : ids) team.push_back(HeroData::GET(id));
  LineupManager& lineups = *LineupManager::Instance();
  // The same chain attacks, heroes and formation go into all line-ups, so it doesn't matter which
  // one the duel uses.
  const std::vector<std::string> chains(LineupManager::MAX, ChainAttackController::GetFirstChainAttackSet(team));
  lineups.Init(std::vector<int>(LineupManager::MAX, randomInt(0, formations)), chains, ids, ids, ids, ids, ids, ids,
               ids, ids);
  lineups.SetEnemyLineup(LineupManager::ENEMY::LEAGUE, "Ada", drawTeam(level), randomInt(0, formations), "0,0,0");
}

// Sums over all duels; fought is in seconds of game time.
struct Tally {
  int endless = 0, timedOut = 0;
  double fought = 0, milliseconds = 0;
};

// Fights a duel, and leaves it just before it would be reported.
void fight(App& app, Tally& tally) {
  // The line-ups must be set before the scene is loaded with them.
  drawBothSides();
  const Ref<GameMaster> master = GameMaster::Instance();
  master->Seed = std::to_string(randomInt(1, 1'000'000));
  master->LoadScene(GameMaster::LEAGUE);
  app.frames(2);
  app.runUntil([&] { return !master->LoadingPanel->active(); });

  // Starts after the loading panel has gone, so that loading isn't counted as fighting.
  const bench::ThreadWatch watch;
  const double begin = gameClock().gameTime;
  // runUntil() returns false when patience runs out first, and the ! turns that into 1.
  tally.endless +=
      !app.runUntil([] { return CommandManager::Instance()->commandMode == CommandManager::CLIENT; }, patience);
  tally.timedOut += bench::EndlessBattle::hub().gameTimeManager->GetRemainTime() <= 0;
  tally.fought += gameClock().gameTime - begin;
  tally.milliseconds += watch.milliseconds();
}

}  // namespace

int main(int count, char** arguments) {
  const int duels = count > 1 ? std::atoi(arguments[1]) : 100;
  folders().data = std::filesystem::temp_directory_path() / "bench-duel";
  {
    // The inner block destroys the game, and its App with it, before the data folder is removed.
    const bench::EndlessBattle game(LineupManager::MEMBEM_MAX);
    Tally tally;
    for (int i = 0; i < duels; ++i) fight(*game.app, tally);
    // Seconds of game time per second of computing: 9000 seconds fought in 15'000 ms give 600.
    // Dividing the sums lets long duels weigh more than short ones.
    bench::figure("battle.duel_speed", 1000 * tally.fought / tally.milliseconds, "x", ">=500");
    bench::figure("battle.duels_without_end", tally.endless, "duels", "<=0");
    bench::figure("battle.duels_out_of_time", 100.0 * tally.timedOut / duels, "%", "<=10");
  }
  std::filesystem::remove_all(folders().data);
}
