// Speed, allocations and log size of a battle that isn't drawn.
#include <filesystem>

#include "allocations.h"
#include "battle/commands/command.h"
#include "bench.h"
#include "core/base/compress_util.h"
#include "crowd.h"

using namespace engine;

namespace {

constexpr float warmUp = 40;  // seconds, in which the pools fill

struct Battle : bench::EndlessBattle {
  explicit Battle(int units) : EndlessBattle(units) { app->runFor(warmUp); }

  // Returns the CPU time for a second of the battle: the best of several stretches.
  double millisecondsASecond(float stretch = 8) {
    double best = 1e9;
    for (int i = 0; i < 5; ++i) {
      const bench::ThreadWatch watch;
      app->runFor(stretch);
      best = std::min(best, watch.milliseconds() / stretch);
    }
    return best;
  }
  double allocationsAFrame() {
    constexpr int frames = 1000;
    const long before = bench::allocations;
    app->frames(frames);
    return double(bench::allocations - before) / frames;
  }
  std::string logAtTimeLimit() {
    app->runFor(float(hub().gameTimeManager->GetRemainTime()) - 1);
    Command::close();
    return UIDataManager::Instance()->battleLog;
  }
};

}  // namespace

int main() {
  folders().data = std::filesystem::temp_directory_path() / "bench-battle";
  double ofTwenty = 0;
  {
    Battle battle(20);
    ofTwenty = battle.millisecondsASecond();
    bench::figure("battle.speed", 1000 / ofTwenty, "x", ">=500");
    bench::figure("battle.allocations", battle.allocationsAFrame(), "a frame", "<=100");
    bench::figure("battle.log", double(CompressUtil::Compression(battle.logAtTimeLimit()).size()) / 1000, "KB",
                  "<=200");
  }
  // Usually 21 and not 10, because each unit also has ten times as many others to choose from and to walk round.
  bench::figure("battle.crowd", Battle(200).millisecondsASecond(4) / ofTwenty, "x of 20 units", "<=25");
  std::filesystem::remove_all(folders().data);
}
