// Fights raids and defences with random parties against the real server: every one must come to an end. Then plays a
// whole defence, to measure the drawing of its fullest round and whether memory grows.

#include <filesystem>

#include "bench.h"
#include "data/player/user_record.h"
#include "data/tables/summon_script.h"
#include "engine/data/draw_ahead.h"
#include "engine/draw/screen.h"
#include "engine/scene/clock.h"
#include "engine/scene/world.h"
#include "fighter.h"
#include "frames.h"

using namespace engine;
using bench::showsResult;

namespace {

const Path folder = std::filesystem::temp_directory_path() / "bench-island";
constexpr int fullestRound = 16, lastRound = 20;

DefenceManager& run() { return *DefenceManager::Instance(); }

Preparation drawnParty(int rank) { return bench::drawnParty(rank, rank / 2); }

// Parties are about as strong as their opponents.
void playDrawn(int count) {
  bench::BattleDriver island(RunMode::Headless, folder);
  const std::vector<int> bosses = SummonScript::GET_KEY_ALL();
  int endless = 0, won = 0, rounds = 0;
  for (int i = 0; i < count; ++i) {
    const int grade = randomInt(1, 4);
    endless += !island.raid(bosses[std::size_t(i) % bosses.size()], grade, drawnParty(20 * grade));
    won += UserRecord::Instance()->GetSummonCoreHP() == 0;

    const int best = 5 * randomInt(0, 4);
    island.beginDefence(best, drawnParty(5 + best));
    while (!showsResult() && island.playRound()) continue;
    endless += !showsResult();
    rounds += UserRecord::Instance()->TotalDefenceRound - best;
  }
  bench::figure("battle.island_without_end", endless, "battles", "<=0");
  bench::figure("battle.raids_won_at_once", 100.0 * won / count, "%", "<=80");
  bench::figure("battle.defence_rounds_held", double(rounds) / count, "a run", ">=3");
}

void playWholeRun() {
  bench::BattleDriver island(RunMode::Offscreen, folder);
  std::vector<double> frames;
  std::optional<bench::Stopwatch> watch;
  const auto draw = [&] {
    const bool isMeasured = run().round == fullestRound && !run().isRoundTimePause;
    if (isMeasured || gameClock().frame % 60 == 0) screen().picture();  // pictures take their memory when drawn
    if (isMeasured && watch) frames.push_back(watch->milliseconds());
    watch.emplace();
  };
  double afterFive = 0;
  island.beginDefence(0, drawnParty(90));
  while (!showsResult() && run().lastClearRound < lastRound && island.playRound(draw))
    if (run().round == 6) afterFive = bench::megabytesHeld();
  if (run().lastClearRound < lastRound) throw std::runtime_error("the party has fallen");

  bench::figure("battle.defence_frame", bench::FrameTimes(frames).median(), "ms", "<=8");
  bench::figure("battle.defence_memory", bench::megabytesHeld() / afterFive, "x of round 5", "<=1.1");
}

}  // namespace

int main(int count, char** arguments) {
  const engine::DrawingAhead ahead;  // draws pictures ahead, as a window does
  std::filesystem::remove_all(folder);
  folders().data = folder;
  playDrawn(count > 1 ? std::atoi(arguments[1]) : 30);
  playWholeRun();
  std::filesystem::remove_all(folder);
}
