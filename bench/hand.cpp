// The hand without a plan, from the start scene on: bench_hand [SEED [STEPS [bad]]]. The seed also picks the account
// (new, plain or grown) and the language. With "bad" it plays on a bad line, and begins anew after each round. With
// TRIED set it lists all that it has used, and what boxes have said.
#include "tools/tour/hand.h"

#include <cstdlib>

#include "bench.h"
#include "engine/data/json.h"
#include "engine/device/device.h"
#include "tools/tour/bad_line.h"
#include "tools/tour/outing.h"
#include "tools/tour/tour.h"

using namespace engine;

namespace {

constexpr int stepsPerRound = 300;

Preparation grown() {
  return prepared::rich() + prepared::allHeroes() + prepared::heroesAt(30, 30) + prepared::stagesCompleted(12) +
         prepared::stocked(3);
}

// Every screen leads it in.
void pastFirstTutorial(Account& account) {
  account.tutorial = {.complete_tutorial = {TutorialScript::SORT::FIRST_LOGIN}};
}

}  // namespace

int main(int count, char** arguments) {
  const std::uint64_t seed = count > 1 ? std::stoull(arguments[1]) : 1;
  const int steps = count > 2 ? std::stoi(arguments[2]) : 3000;
  const bool isBad = count > 3 && arguments[3] == std::string("bad");
  const std::vector<std::string> languages = Tour::languages();
  const Path pictures = std::filesystem::temp_directory_path() / ("hand-" + std::to_string(seed));
  setDevice(std::make_unique<Device>());  // which opens no address
  Outing outing(languages[seed % languages.size()], 1280, pictures, seed);
  Traveller& player = outing.traveller();
  const Preparation accounts[] = {
      prepared::newcomer(), grown(), {}, grown() + pastFirstTutorial, grown() + prepared::stagesCompleted(15)};
  Hand hand(player, seed);
  player.arriveAmidPopups(accounts[seed % std::size(accounts)]);
  std::optional<BadLine> line;
  if (isBad) line.emplace(seed);
  while (hand.steps() < steps) {
    if (hand.play(std::min(stepsPerRound, steps - hand.steps()), line ? &*line : nullptr) && hand.startAnew()) continue;
    player.look("stuck");
    break;
  }

  std::fputs(hand.report().c_str(), stderr);
  if (std::getenv("TRIED")) {
    for (const auto& [kind, times] : hand.tried()) std::fprintf(stderr, "tried %d %s\n", times, kind.c_str());
    for (const std::string& text : hand.boxes()) std::fprintf(stderr, "box %s\n", toJson(text).c_str());
  }
  bench::figure("road.hand_steps", hand.steps(), "steps", (">=" + std::to_string(steps)).c_str());
  bench::figure("road.hand_findings", double(hand.findings().size()), "findings", "<=0");
}
