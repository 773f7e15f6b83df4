// The hand without a plan, from the start scene on: bench_hand [SEED [STEPS [bad]]]. The seed also picks the account
// (none yet, new, plain, grown or a veteran's) and the language. With "bad" it plays on a bad line. It begins anew
// after each round. With TRIED set it lists all that it has used, what boxes have said and, on a good line, what it has
// asked of the server.
#include "tools/tour/hand.h"

#include <cstdlib>

#include "../tests/net/phone_services.h"
#include "bench.h"
#include "data/tables/skin_script.h"
#include "engine/data/json.h"
#include "engine/device/device.h"
#include "engine/net/passage.h"
#include "server/calendar.h"
#include "server/community/clans.h"
#include "server/game_server.h"
#include "server/sign_in.h"
#include "tools/tour/bad_line.h"
#include "tools/tour/outing.h"
#include "tools/tour/tour.h"

using namespace engine;

namespace {

constexpr int stepsPerRound = 300;
constexpr int longestRest = 40;  // hours between two rounds
const Date lastOfMarch(2027, 3, 28), firstOfApril(2027, 4, 1);

Preparation grown() {
  return prepared::rich() + prepared::allHeroes() + prepared::heroesAt(30, 30) + prepared::stagesCompleted(12) +
         prepared::stocked(3);
}

// Every screen leads it in.
void pastFirstTutorial(Account& account) {
  account.tutorial = {.complete_tutorial = {TutorialScript::SORT::FIRST_LOGIN}};
}

// In the line-ups stand heroes that can't be combined, so that the others can.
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

// The season's rankings count from the login on, and the clan's missions from its founding.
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

// Who has it all, on a day with every event, and has earned all that can be collected.
void beginAsVeteran(Traveller& player, Hand& hand) {
  const std::string& name = player.nickname();
  player.passTime(lastOfMarch - Traveller::firstNoon()).arriveAmidPopups(veteran);
  player.prepareAccount(name, winBattles).passTime(firstOfApril - lastOfMarch);
  player.atServer([&](GameServer& game) { game.clans->save(game.clans->found("Night readers", name)); });
  player.prepareAccount(name, Preparation(winBattles) + earnAll);
  hand.startAnew();
}

// Another game that the phone's accounts lead to.
void playedBefore(Account& account) {
  account.proofs.games = digestOf("games-token");
  account.proofs.social = digestOf("social-token");
}

enum Beginner { Newcomer, Grown, Plain, GrownUntaught, Veteran, Stranger, beginners };

void begin(Traveller& player, Hand& hand, Beginner who) {
  if (who == Veteran) return beginAsVeteran(player, hand);
  player.passTime(firstOfApril - Traveller::firstNoon());
  if (who == Stranger) return (void)player.openScene("GameStart");
  if (who == Plain) player.prepareAccount("Orla", playedBefore);
  const Preparation accounts[] = {prepared::newcomer(), grown(), {}, grown() + pastFirstTutorial};
  player.arriveAmidPopups(accounts[who]);
}

// Who has little may reset the account. On a bad line the hand might not learn of it, and miss what it had.
std::vector<std::string> keptOff(Beginner who, bool isBad) {
  if (!isBad && (who == Newcomer || who == Stranger)) return {};
  return {"ResetButton"};
}

}  // namespace

int main(int count, char** arguments) {
  const std::uint64_t seed = count > 1 ? std::stoull(arguments[1]) : 1;
  const int steps = count > 2 ? std::stoi(arguments[2]) : 3000;
  const bool isBad = count > 3 && arguments[3] == std::string("bad");
  const std::vector<std::string> languages = Tour::languages();
  const Path pictures = std::filesystem::temp_directory_path() / ("hand-" + std::to_string(seed));
  setDevice(std::make_unique<Device>());  // which opens no address
  PhoneServices phone;
  std::map<std::string, int> requests;
  http::setPassage([&requests](const std::string& address) {
    if (address.find("/Game/") != address.npos || address.find("/Auth/") != address.npos)
      ++requests[address.substr(address.rfind('/') + 1)];
    return http::Passage();
  });
  Outing outing(languages[seed % languages.size()], 1280, pictures, seed);
  Traveller& player = outing.traveller();
  const auto who = Beginner(seed % beginners);
  Hand hand(player, seed, keptOff(who, isBad));
  begin(player, hand, who);
  std::optional<BadLine> line;
  if (isBad) line.emplace(seed);
  Dice dice(seed);
  while (hand.steps() < steps) {
    phone.push.name("the hand's phone");
    phone.push.deliver({.title = "Ink", .body = "It spills again."});
    bool isHome = hand.play(std::min(stepsPerRound, steps - hand.steps()), line ? &*line : nullptr);
    if (isHome && who == Veteran) player.prepareAccount(player.nickname(), earnAll);
    isHome = isHome && hand.startAnew();
    if (!isHome) {
      player.look("stuck");
      break;
    }
    player.passTime(std::chrono::hours(dice.between(0, longestRest)));
  }

  std::fputs(hand.report().c_str(), stderr);
  if (std::getenv("TRIED")) {
    for (const auto& [kind, times] : hand.tried()) std::fprintf(stderr, "tried %d %s\n", times, kind.c_str());
    for (const std::string& text : hand.boxes()) std::fprintf(stderr, "box %s\n", toJson(text).c_str());
    for (const auto& [name, times] : requests) std::fprintf(stderr, "request %d %s\n", times, name.c_str());
  }
  bench::figure("road.hand_steps", hand.steps(), "steps", (">=" + std::to_string(steps)).c_str());
  bench::figure("road.hand_findings", double(hand.findings().size()), "findings", "<=0");
}
