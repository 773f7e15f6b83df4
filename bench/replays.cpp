// Battles of the world with drawn line-ups, one after the other in one program: each must end, and its log must replay
// to the same end with other dice. The arguments are how many, and the first seed.
#include <filesystem>

#include "battle/chain/chain_attack_controller.h"
#include "battle/commands/command_manager.h"
#include "bench.h"
#include "crowd.h"

using namespace engine;

namespace {

constexpr float patience = 900;  // seconds; beyond the time limit, for all slow motion and cut-scenes
constexpr int formations = 6, stages = 15, highestRank = 40, challenges = 6;

void drawBattle(int seed) {
  seedRandom(std::uint64_t(seed));
  std::vector<HeroInfo> heroes;
  const int rank = randomInt(1, highestRank + 1);
  for (const TableRow<StageUnitScript>& row : StageUnitScript::GET_LIST())
    if (row->kind == Unit::KIND::HERO)
      heroes.push_back({.id = row->id, .r = rank, .s = randomInt(0, 2), .i = row->default_item});
  HeroData::INIT(heroes, {});
  shuffle(heroes);
  std::vector<int> ids(LineupManager::MEMBEM_MAX);
  const int count = randomInt(0, 4) ? LineupManager::MEMBEM_MAX : randomInt(1, LineupManager::MEMBEM_MAX);
  for (std::size_t slot = 0; slot < std::size_t(count); ++slot) ids[slot] = heroes[slot].id;
  LineupManager::Heroes lineup;
  for (const int id : ids) lineup.push_back(HeroData::GET(id));
  const std::vector<std::string> chains(LineupManager::MAX, ChainAttackController::GetFirstChainAttackSet(lineup));
  LineupManager::Instance()->Init(std::vector<int>(LineupManager::MAX, randomInt(0, formations)), chains, ids, ids, ids,
                                  ids, ids, ids, ids, ids);

  GameMaster& master = *GameMaster::Instance();
  master.Seed = std::to_string(seed);
  master.SelectedStageID = randomInt(1, stages + 1);
  master.IsChallenge = randomInt(0, 3) == 0;
  master.SelectedStageNow =
      randomInt(1, 1 + (master.IsChallenge ? challenges : master.GetSelectedStageData()->SubStageCount + 1));
}

// The frame in which it ended, negative when it was lost. None when it never ended.
std::optional<int> play(App& app, CommandManager::Mode mode) {
  const Ref<GameMaster> master = GameMaster::Instance();
  master->LoadScene(GameMaster::STAGE, View::main, "", mode);
  app.frames(2);
  app.runUntil([&] { return !master->LoadingPanel->active(); });
  const Ref<CommandManager> bus = CommandManager::Instance();
  if (!app.runUntil([&] { return bus->commandMode == CommandManager::CLIENT; }, patience)) return {};
  const int end = bus->getNowFrameCount() * (bench::Crowd::hub().ResultWin->active() ? 1 : -1);
  destroy(master->battleResource);  // before it reports to a server that isn't there
  return end;
}

}  // namespace

int main(int count, char** arguments) {
  const int battles = count > 1 ? std::atoi(arguments[1]) : 200, first = count > 2 ? std::atoi(arguments[2]) : 1;
  folders().data = std::filesystem::temp_directory_path() / ("bench-replays-" + std::to_string(getpid()));
  int endless = 0, astray = 0;
  {
    const bench::Crowd game(LineupManager::MEMBEM_MAX);
    for (int seed = first; seed < first + battles; ++seed) {
      drawBattle(seed);
      const std::optional<int> recorded = play(*game.app, CommandManager::RECODING);
      seedRandom(~std::uint64_t(seed));
      const std::optional<int> replayed = recorded ? play(*game.app, CommandManager::REPLAY) : recorded;
      endless += !recorded;
      astray += replayed != recorded;
      if (!recorded || replayed != recorded)
        std::fprintf(stderr, "seed %d: recorded %d, replayed %d\n", seed, recorded.value_or(0), replayed.value_or(0));
    }
  }
  bench::figure("battle.without_end", endless, "battles", "<=0");
  bench::figure("battle.replayed_to_another_end", astray, "battles", "<=0");
  std::filesystem::remove_all(folders().data);
}
