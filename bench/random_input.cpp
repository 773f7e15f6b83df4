// Random input, from the start scene on: bench_random_input [SEED [STEPS [unreliable]]]. The seed also chooses the
// account (none yet, new, plain, grown or a veteran's) and the language. With "unreliable", requests fail now and then.
// Each round begins with a new login. With TRIED set, lists all controls that were used, the texts of message boxes
// and, on a reliable network, the requests.
#include "tour/random_input.h"

#include <cstdlib>

#include "../tests/net/phone_services.h"
#include "bench.h"
#include "core/tables/lang.h"
#include "data/tables/skin_script.h"
#include "engine/data/json.h"
#include "engine/device/device.h"
#include "engine/net/network_faults.h"
#include "server/calendar.h"
#include "server/community/clans.h"
#include "server/game_server.h"
#include "server/sign_in.h"
#include "tour/tour_process.h"
#include "tour/unreliable_network.h"

using namespace engine;

namespace {

constexpr int stepsPerRound = 300;
constexpr int longestRest = 40;  // hours between two rounds
const Date lastOfMarch(2027, 3, 28), firstOfApril(2027, 4, 1);

Preparation grown() {
  return prepared::rich() + prepared::allHeroes() + prepared::heroesAt(30, 30) + prepared::stagesCompleted(12) +
         prepared::stocked(3);
}

// Completes only the first tutorial, so that each screen still shows its own.
void pastFirstTutorial(Account& account) {
  account.tutorial = {.complete_tutorial = {TutorialScript::SORT::FIRST_LOGIN}};
}

// The line-ups hold heroes that can't be combined anyway: those that can are refused while they are in a line-up.
void veteran(Account& account, const GameTables& tables) {
  (grown() + prepared::stagesCompleted(15) + prepared::heroesAt(50, 50) + prepared::lineup({10, 7, 8, 2, 5}))
      .applyTo(account, tables);
  Goods skins;
  for (const SkinScript& skin : tables.skins) skins.AddSkin(skin.ID);
  account.gain(skins, tables);
  for (StageInfo& stage : account.stage_info) stage.stage_reward = true;
  account.school_list = {1};
  account.created = Date::utcNow();
}

// Adds victories and other battles. Rankings count only those after the season's first login, and clan missions only
// those after the player has joined, so this is called after both.
void winBattles(Account& account) {
  RecordInfo& record = account.record_info;
  for (int* count :
       {&record.TotalWorldWin, &record.TotalWorld, &record.TotalLeague, &record.TotalDefence, &record.TotalSummon})
    *count += 4000;
}

void earnAll(Account& account, const GameTables& tables) {
  keepUp(account, tables);
  for (WorldMission& mission : account.worldMissions) mission.c = tables.worldMissions.named(mission.i).count;
  if (account.event_word_completion) account.event_word_completion = EventWordCompletionInfo{.t_p = 20, .e_c = 15};
  if (account.event_fools_day) account.event_fools_day->l_p = EventFoolsDay::battlesForGift;
}

// Begins with an account that has everything, on a day with every event, and with all rewards ready to be collected.
void beginAsVeteran(TourDriver& player, RandomInput& random) {
  const std::string& name = player.nickname();
  player.passTime(lastOfMarch - TourDriver::firstNoon()).arriveAmidPopups(veteran);
  player.prepareAccount(name, winBattles).passTime(firstOfApril - lastOfMarch);
  player.atServer([&](GameServer& game) { game.clans->save(game.clans->found("Night readers", name)); });
  player.prepareAccount(name, Preparation(winBattles) + earnAll);
  random.restart();
}

// Links the phone's accounts to another player's game.
void playedBefore(GameServer& game) {
  for (const char* const token : {"games-token", "social-token"}) game.proofs.save(digestOf(token), {"Orla"});
}

enum StartingAccount { Newcomer, Grown, Plain, GrownUntaught, Veteran, Stranger, beginners };

void begin(TourDriver& player, RandomInput& random, StartingAccount who) {
  if (who == Veteran) return beginAsVeteran(player, random);
  player.passTime(firstOfApril - TourDriver::firstNoon());
  if (who == Stranger) return (void)player.openScene("GameStart");
  if (who == Plain) player.prepareAccount("Orla").atServer(playedBefore);
  const Preparation accounts[] = {prepared::newcomer(), grown(), {}, grown() + pastFirstTutorial};
  player.arriveAmidPopups(accounts[who]);
}

// Returns the controls that aren't used. Only accounts with little may be reset, and none on an unreliable network: the
// client might not learn of it, and go on with what it had.
std::vector<std::string> keptOff(StartingAccount who, bool isUnreliable) {
  if (!isUnreliable && (who == Newcomer || who == Stranger)) return {};
  return {"ResetButton"};
}

}  // namespace

int main(int count, char** arguments) {
  const std::uint64_t seed = count > 1 ? std::stoull(arguments[1]) : 1;
  const int steps = count > 2 ? std::stoi(arguments[2]) : 3000;
  const bool isUnreliable = count > 3 && arguments[3] == std::string("unreliable");
  const Path pictures = std::filesystem::temp_directory_path() / ("random-input-" + std::to_string(seed));
  setDevice(std::make_unique<Device>());  // doesn't open a browser
  device().facts.id = "device";
  PhoneServices phone;
  std::map<std::string, int> requests;
  http::setNetworkFaults([&requests](const std::string& address) {
    if (address.find("/Game/") != address.npos || address.find("/Auth/") != address.npos)
      ++requests[address.substr(address.rfind('/') + 1)];
    return http::NetworkFault();
  });
  TourProcess process(nameOf(Lang::langValues[seed % Lang::langValues.size()]), 1280, pictures, seed);
  TourDriver& player = process.driver();
  const auto who = StartingAccount(seed % beginners);
  RandomInput random(player, seed, keptOff(who, isUnreliable));
  begin(player, random, who);
  std::optional<UnreliableNetwork> network;
  if (isUnreliable) network.emplace(seed);
  Dice dice(seed);
  while (random.steps() < steps) {
    phone.push.name("Rowan's phone");
    phone.push.deliver({.title = "Ink", .body = "It spills again."});
    bool isHome = random.play(std::min(stepsPerRound, steps - random.steps()), network ? &*network : nullptr);
    if (isHome && who == Veteran) player.prepareAccount(player.nickname(), earnAll);
    isHome = isHome && random.restart();
    if (!isHome) {
      player.look("stuck");
      break;
    }
    player.passTime(std::chrono::hours(dice.between(0, longestRest)));
  }

  std::fputs(random.report().c_str(), stderr);
  if (std::getenv("TRIED")) {
    for (const auto& [kind, times] : random.tried()) std::fprintf(stderr, "tried %d %s\n", times, kind.c_str());
    for (const std::string& text : random.boxes()) std::fprintf(stderr, "box %s\n", toJson(text).c_str());
    for (const auto& [name, times] : requests) std::fprintf(stderr, "request %d %s\n", times, name.c_str());
  }
  bench::figure("road.input_steps", random.steps(), "steps", (">=" + std::to_string(steps)).c_str());
  bench::figure("road.input_findings", double(random.findings().size()), "findings", "<=0");
}
