// Times of the lobby's frames, all drawn: at rest, and while its views open for a player with a full mailbox. The world
// map and the war island are each opened as the first view after a login.

#include <thread>

#include "bench.h"
#include "engine/scene/clock.h"
#include "server/letters.h"
#include "visit.h"

using namespace engine;

namespace {

constexpr int mails = 1000;
constexpr float restAfterLogin = 5;  // seconds

// Draws frames at the pace of a window, which waits after each until the next is due.
void rest(App& app, float seconds) {
  const double end = gameClock().realTime + double(seconds);
  while (gameClock().realTime < end) {
    const auto next = std::chrono::steady_clock::now() + std::chrono::duration<float>(gameClock().realFrameTime);
    bench::drawnFrame(app);
    std::this_thread::sleep_until(next);
  }
}

double openedFirst(const char* button) {
  bench::Visit visit;
  visit.player().arrive(prepared::rich() + prepared::allHeroes() + prepared::heroesAt(30, 30) +
                        prepared::stagesCompleted(12) + prepared::stocked(3));
  rest(visit.player().app(), restAfterLogin);
  return bench::slowestAfter(visit.player().app(), button);
}

}  // namespace

int main() {
  bench::figure("lobby.world_open", openedFirst("Battles/World"), "ms", "<=50");
  bench::figure("lobby.island_open", openedFirst("WarIsland/Button"), "ms", "<=50");

  bench::Visit visit;
  TourDriver& player = visit.player();
  App& app = player.app();
  player.arrive([](Account& account, const GameTables& tables) {
    for (int i = 0; i < mails; ++i)
      sendGift(account, tables, RecordTypes::Place::EventWord, Goods().AddGold(1).AddChip(1));
  });
  bench::figure("lobby.frame", bench::drawnFrames(app, 300).median(), "ms", "<=3");
  bench::figure("lobby.notices_open", bench::slowestAfter(app, "Menu/Mailbox"), "ms", "<=50");
  bench::figure("lobby.mail_open", bench::slowestAfter(app, "MailTab"), "ms", "<=50");
  player.back();
  bench::figure("lobby.missions_open", bench::slowestAfter(app, "Menu/Missions"), "ms", "<=50");
  player.back();
  for (const auto& [name, button] : {std::pair{"lobby.research_open", "Menu/Research"},
                                     {"lobby.offers_open", "Package"},
                                     {"lobby.attendance_open", "Stamp"},
                                     {"lobby.shop_open", "Shop"}}) {
    bench::figure(name, bench::slowestAfter(app, button), "ms", "<=50");
    player.back(1);
  }
  player.go("EventButton");
  bench::figure("lobby.events_open", bench::slowestAfter(app, "WordPoster"), "ms", "<=50");
  player.back().go("Shop").go("NormalBallButton");
  bench::figure("lobby.ball_opening", bench::slowestAfter(app, "OpenButton", 240), "ms", "<=50");
}
