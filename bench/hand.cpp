// The hand without a plan, from the start scene on: bench_hand [SEED [STEPS [bad]]]. The seed also picks the account
// (none yet, new, plain or grown) and the language. With "bad" it plays on a bad line, and begins anew after each
// round. With TRIED set it lists all that it has used, and what boxes have said.
#include "tools/tour/hand.h"

#include <cstdlib>

#include "bench.h"
#include "engine/data/json.h"
#include "engine/device/device.h"
#include "server/calendar.h"
#include "server/game_tables.h"
#include "tools/tour/bad_line.h"
#include "tools/tour/outing.h"
#include "tools/tour/tour.h"

using namespace engine;

namespace {

constexpr int stepsPerRound = 300;
constexpr int longestRest = 40;  // hours between two rounds
const Date firstOfApril(2027, 4, 1);

Preparation grown() {
  return prepared::rich() + prepared::allHeroes() + prepared::heroesAt(30, 30) + prepared::stagesCompleted(12) +
         prepared::stocked(3);
}

// Every screen leads it in.
void pastFirstTutorial(Account& account) {
  account.tutorial = {.complete_tutorial = {TutorialScript::SORT::FIRST_LOGIN}};
}

// Who has it all, on a day with every event, and has earned all that can be collected.
void veteran(Account& account, const GameTables& tables) {
  (grown() + prepared::stagesCompleted(15) + prepared::heroesAt(50, 50)).applyTo(account, tables);
  Goods skins;
  for (const SkinScript& skin : tables.skins) skins.AddSkin(skin.ID);
  account.gain(skins, tables);
  for (StageInfo& stage : account.stage_info) stage.stage_reward = true;
  account.created = Date::utcNow();
  keepUp(account, tables);
  for (WorldMission& mission : account.worldMissions) mission.c = tables.worldMissions.named(mission.i).count;
  account.event_word_completion = EventWordCompletionInfo{.t_p = 20, .e_c = 15};
  account.event_fools_day->l_p = EventFoolsDay::battlesForGift;
}

// The week's rankings count from the login on.
void winTheWeek(Account& account) { account.record_info.TotalWorldWin += 400; }

void begin(Traveller& player, Hand& hand, std::uint64_t seed) {
  const Preparation accounts[] = {prepared::newcomer(), grown(), {}, grown() + pastFirstTutorial, veteran};
  constexpr std::size_t ofVeteran = std::size(accounts) - 1, none = std::size(accounts);
  const std::size_t account = seed % (none + 1);
  player.passTime(firstOfApril - Traveller::firstNoon());
  if (account == none) return (void)player.openScene("GameStart");
  player.arriveAmidPopups(accounts[account]);
  if (account != ofVeteran) return;
  player.prepareAccount(player.nickname(), winTheWeek).passTime(std::chrono::days(5));
  hand.startAnew();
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
  Hand hand(player, seed);
  begin(player, hand, seed);
  std::optional<BadLine> line;
  if (isBad) line.emplace(seed);
  Dice dice(seed);
  while (hand.steps() < steps) {
    player.passTime(std::chrono::hours(dice.between(0, longestRest)));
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
