// The memory that the program holds at most in two hours of random input, with some of the frames drawn, and whether
// it grows. The arguments are the seed, and how many minutes.
#include <chrono>
#include <ctime>
#include <thread>

#include "app/game_master.h"
#include "bench.h"
#include "engine/data/draw_ahead.h"
#include "engine/device/device.h"
#include "engine/draw/screen.h"
#include "engine/scene/clock.h"
#include "engine/scene/world.h"
#include "tour/random_input.h"
#include "tour/tour_process.h"

using namespace engine;

namespace {

constexpr int stepsPerRound = 100;
constexpr double start = 30;  // in minutes; until then the caches fill
constexpr std::uint64_t framesPerPicture = 15;

// Draws some of the frames, because pictures take their memory only when they are drawn.
struct Eye : Component {
  LOCAL_COMPONENT(Eye, Component)
  void onFrame() override {
    if (gameClock().frame % framesPerPicture == 0) screen().picture();
  }
};

// Waits until the pictures that are drawn ahead are done.
void awaitRest() {
  constexpr std::clock_t atRest = CLOCKS_PER_SEC / 200;
  for (std::clock_t busy = atRest; busy >= atRest;) {
    const std::clock_t begun = std::clock();
    std::this_thread::sleep_for(std::chrono::milliseconds(50));
    busy = std::clock() - begun;
  }
}

// Plays the same steps before each measurement, because the memory in use also depends on what was seen last.
double heldAfterRound(TourDriver& player) {
  GameMaster::Instance()->SelectedStageID = 13;
  GameMaster::Instance()->SceneToWorld(true);
  player.untilLoading().awaitResult().go("homeButton", 0).throughLoading();
  for (const char* door : {"Menu/Heroes", "Menu/Missions", "Menu/Research", "Menu/Book", "Menu/Items", "Menu/Mods",
                           "Shop", "League", "WarIsland/Button", "Clan/Button"})
    player.go(door, 2).back();
  awaitRest();
  return bench::megabytesHeld();
}

}  // namespace

int main(int count, char** arguments) {
  const std::uint64_t seed = count > 1 ? std::stoull(arguments[1]) : 1;
  const double end = count > 2 ? std::stod(arguments[2]) : 120;
  const DrawingAhead ahead;               // draws pictures ahead, as a window does
  setDevice(std::make_unique<Device>());  // doesn't open a browser
  device().facts.id = "device";
  TourProcess process("eng", 1280, {}, seed);
  TourDriver& player = process.driver();
  player.arrive(prepared::rich() + prepared::allHeroes() + prepared::heroesAt(30, 30) + prepared::stagesCompleted(12) +
                prepared::stocked(3));
  const GameObject eye = create("Eye");
  eye->add<Eye>();
  keepAcrossLoads(eye);

  const auto minutes = [begun = gameClock().realTime] { return (gameClock().realTime - begun) / 60; };
  RandomInput random(player, seed, {"ResetButton"});
  const auto playUntil = [&](double minute) {
    while (minutes() < minute && random.play(stepsPerRound))
      std::fprintf(stderr, "%3.0f minutes: %.0f MB, at most %.0f\n", minutes(), bench::megabytesHeld(),
                   bench::mostMegabytesHeld());
  };
  playUntil(start);
  const double early = heldAfterRound(player);
  playUntil(end);
  const double late = heldAfterRound(player);
  bench::figure("road.long_play", minutes(), "minutes", ">=120");
  bench::figure("road.long_play_memory", bench::mostMegabytesHeld(), "MB", "<=300");
  bench::figure("road.long_play_growth", late / early, "x of after half an hour", "<=1.1");
}
