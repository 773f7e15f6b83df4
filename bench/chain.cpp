// What chain attacks cost, and what the power saving saves.
#include <algorithm>
#include <filesystem>

#include "battle/chain/chain_attack_manager.h"
#include "battle/hud/battery_saving_manager.h"
#include "bench.h"
#include "crowd.h"
#include "engine/data/draw_ahead.h"
#include "engine/draw/screen.h"
#include "engine/scene/clock.h"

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

  void drawnFrame() {
    app->frame();
    screen().picture();
  }
  void beginChain() {
    app->runUntil([] {
      chains().PlayChainAttackForTest();
      return chains().isPlayingChainAttack;
    });
  }
  double millisecondsASecond(float stretch) {
    const bench::ThreadWatch watch;
    for (const double end = gameClock().realTime + double(stretch); gameClock().realTime < end;) drawnFrame();
    return watch.milliseconds() / stretch;
  }
  double medianFrame() {
    std::vector<double> frames(301);
    for (double& frame : frames) {
      const bench::ThreadWatch watch;
      drawnFrame();
      frame = watch.milliseconds();
    }
    std::ranges::sort(frames);
    return frames[frames.size() / 2];
  }
  // From the twirl until the battle has its pace again; the shortest first.
  std::vector<double> framesOfCutScene() {
    std::vector<double> frames;
    for (beginChain(); gameClock().timeScale < 1;) {
      const bench::ThreadWatch watch;
      drawnFrame();
      frames.push_back(watch.milliseconds());
    }
    std::ranges::sort(frames);
    return frames;
  }
};

}  // namespace

int main() {
  engine::setDrawingAhead(true);  // as in a window
  folders().data = std::filesystem::temp_directory_path() / "bench-chain";
  {
    Battle battle(RunMode::Headless);
    battle.beginChain();
    bench::figure("battle.chain_speed", 1000 / battle.millisecondsASecond(60), "x", ">=1200");
  }
  {
    Battle battle(RunMode::Offscreen);
    battle.drawnFrame();  // makes the pictures
    bench::figure("battle.field_median", battle.medianFrame(), "ms", "<=5");
    const double shown = battle.millisecondsASecond(2);
    const std::vector<double> frames = battle.framesOfCutScene();
    bench::figure("battle.cut_scene_median", frames.at(frames.size() / 2), "ms", "<=5");
    bench::figure("battle.cut_scene_p99", frames.at(frames.size() * 99 / 100), "ms", "<=10");
    BatterySavingManager::Instance()->SetMode(true);
    bench::figure("battle.power_saving", battle.millisecondsASecond(4) / shown, "x of the shown battle", "<=0.2");
  }
  std::filesystem::remove_all(folders().data);
}
