// What chain attacks cost, and what the power saving saves.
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

struct Battle : bench::Crowd {
  explicit Battle(RunMode mode) : Crowd(units, mode) {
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
  // From the twirl until the battle has its pace again.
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
  engine::setDrawingAhead(true);  // as in a window
  {
    Battle battle(RunMode::Offscreen);
    bench::drawnFrame(*battle.app);  // makes the pictures
    bench::figure("battle.field_median", bench::drawnFrames(*battle.app, 301).median(), "ms", "<=5");
    const double shown = battle.millisecondsASecond(2);
    const bench::FrameTimes frames = battle.framesOfCutScene();
    bench::figure("battle.cut_scene_median", frames.median(), "ms", "<=5");
    bench::figure("battle.cut_scene_p99", frames.percentile(99), "ms", "<=10");
    BatterySavingManager::Instance()->SetMode(true);
    bench::figure("battle.power_saving", battle.millisecondsASecond(4) / shown, "x of the shown battle", "<=0.2");
  }
  std::filesystem::remove_all(folders().data);
}
