// CPU time of battles: with chain attacks, at several picture sizes, and in power-saving mode.
#include <filesystem>

#include "battle/chain/chain_attack_manager.h"
#include "battle/hud/battery_saving_manager.h"
#include "bench.h"
#include "crowd.h"
#include "engine/data/draw_ahead.h"
#include "engine/scene/clock.h"
#include "frames.h"

using namespace engine;

namespace {

constexpr int units = 12;

struct Battle : bench::EndlessBattle {
  explicit Battle(RunMode mode) : EndlessBattle(units, mode) {
    LineupManager::Instance()->SetChainAttack(LineupManager::WORLD, "1,5,9");
    chains().InitChainAttack(LineupManager::WORLD, LineupManager::ENEMY::MAX);
    app->runFor(5);
  }
  static ChainAttackManager& chains() { return *hub().chainAttackManager; }

  void beginChain() {
    app->runUntil([] {
      chains().PlayChainAttackForTest();
      return chains().isPlayingChainAttack;
    });
  }
  double millisecondsASecond(float stretch) {
    const bench::ThreadWatch watch(CLOCK_PROCESS_CPUTIME_ID);
    for (const double end = gameClock().realTime + double(stretch); gameClock().realTime < end;)
      bench::drawnFrame(*app);
    return watch.milliseconds() / stretch;
  }
  // Returns the CPU time of a frame at that size, all threads together: the median.
  double processorTime(int width, int height) {
    screen().resize(width, height, false);
    bench::drawnFrames(*app, 30);  // fits the pictures to the size
    return bench::FrameTimes(bench::processorTimes(*app, 301)).median();
  }
  // Returns the times of the frames from the start of a cut-scene until the battle has its normal speed again.
  bench::FrameTimes framesOfCutScene() {
    beginChain();
    return bench::drawnWhile(*app, [] { return gameClock().timeScale < 1; });
  }
};

}  // namespace

int main() {
  folders().data = std::filesystem::temp_directory_path() / "bench-chain";
  {
    Battle battle(RunMode::Headless);
    battle.beginChain();
    bench::figure("battle.chain_speed", 1000 / battle.millisecondsASecond(60), "x", ">=1200");
  }
  const engine::DrawingAhead ahead;  // draws pictures ahead, as a window does
  {
    Battle battle(RunMode::Offscreen);
    bench::drawnFrame(*battle.app);  // draws the pictures for the first time
    bench::figure("battle.field_median", bench::drawnFrames(*battle.app, 301).median(), "ms", "<=5");
    // On an idle machine: 3 to 4, 7 to 8 and 17 to 20 ms. The time grows with the number of pixels.
    bench::figure("battle.processor_1280x720", battle.processorTime(1280, 720), "ms a frame", "<=5.5");
    bench::figure("battle.processor_1920x1080", battle.processorTime(1920, 1080), "ms a frame", "<=10");
    bench::figure("battle.processor_3840x2160", battle.processorTime(3840, 2160), "ms a frame", "<=25");
    screen().resize(1280, 720, false);
    const double shown = battle.millisecondsASecond(2);
    const bench::FrameTimes frames = battle.framesOfCutScene();
    bench::figure("battle.cut_scene_median", frames.median(), "ms", "<=5");
    bench::figure("battle.cut_scene_p99", frames.percentile(99), "ms", "<=10");
    BatterySavingManager::Instance()->SetMode(true);
    bench::figure("battle.power_saving", battle.millisecondsASecond(4) / shown, "x of the shown battle", "<=0.2");
  }
  std::filesystem::remove_all(folders().data);
}
