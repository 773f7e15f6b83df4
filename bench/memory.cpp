// Two hours of play by the hand without a plan, seen with some of their pictures: what the program holds at most, and
// whether it holds more and more. The arguments are the seed, and how many minutes.
#include "bench.h"
#include "engine/data/draw_ahead.h"
#include "engine/device/device.h"
#include "engine/draw/screen.h"
#include "engine/scene/clock.h"
#include "engine/scene/world.h"
#include "tools/tour/hand.h"
#include "tools/tour/outing.h"

using namespace engine;

namespace {

constexpr int stepsPerRound = 100;
// In minutes. What was held about ten minutes after the start is compared with the end.
constexpr double start = 5, span = 15;
constexpr std::uint64_t framesPerPicture = 15;

// Pictures take their memory when they are drawn.
struct Eye : Component {
  LOCAL_COMPONENT(Eye, Component)
  void onFrame() override {
    if (gameClock().frame % framesPerPicture == 0) screen().picture();
  }
};

struct Visit {
  double minute, megabytes;
};

// One visit to the lobby holds what the last few views have shown, so many are compared.
double usualBetween(const std::vector<Visit>& visits, double begin, double end) {
  double sum = 0;
  int count = 0;
  for (const Visit& visit : visits) {
    if (visit.minute < begin || visit.minute > end) continue;
    sum += visit.megabytes;
    ++count;
  }
  return sum / count;
}

// Nobody plays ten minutes without a fight; the hand alone might.
void fightOnce(Traveller& player) {
  player.go("Battles/World", 1).go("Stages/Stage13", 1).go("BattleButton", 0).untilLoading().awaitResult();
  player.go("homeButton", 0).throughLoading();
}

}  // namespace

int main(int count, char** arguments) {
  const std::uint64_t seed = count > 1 ? std::stoull(arguments[1]) : 1;
  const double end = count > 2 ? std::stod(arguments[2]) : 120;
  setDrawingAhead(true);  // as in a window
  setDevice(std::make_unique<Device>());
  Outing outing("eng", 1280, std::filesystem::temp_directory_path() / "bench-memory", seed);
  Traveller& player = outing.traveller();
  player.arrive(prepared::rich() + prepared::allHeroes() + prepared::heroesAt(30, 30) + prepared::stagesCompleted(12) +
                prepared::stocked(3));
  const GameObject eye = create("Eye");
  eye->add<Eye>();
  keepAcrossLoads(eye);

  const auto minutes = [begun = gameClock().realTime] { return (gameClock().realTime - begun) / 60; };
  fightOnce(player);
  Hand hand(player, seed, {"ResetButton"});
  std::vector<Visit> visits;
  for (int told = 0; minutes() < end && hand.play(stepsPerRound);) {
    visits.push_back({minutes(), bench::megabytesHeld()});
    if (int(minutes()) / 10 == told) continue;
    told = int(minutes()) / 10;
    std::fprintf(stderr, "%3.0f minutes: %.0f MB, at most %.0f\n", minutes(), bench::megabytesHeld(),
                 bench::mostMegabytesHeld());
  }
  bench::figure("road.long_play", minutes(), "minutes", ">=120");
  bench::figure("road.long_play_memory", bench::mostMegabytesHeld(), "MB", "<=300");
  const double late = usualBetween(visits, minutes() - span, minutes());
  bench::figure("road.long_play_growth", late / usualBetween(visits, start, start + span), "x of after ten minutes",
                "<=1.1");
}
