// What the lobby's frames cost, each one drawn: at rest, and while its views open on a full mailbox.

#include "bench.h"
#include "server/letters.h"
#include "visit.h"

using namespace engine;

namespace {

constexpr int mails = 1000;

}  // namespace

int main() {
  bench::Visit visit("lobby");
  Traveller& player = visit.player();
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
