// What the lobby's frames cost, each one drawn: at rest, and while its views open on a full mailbox.
#include <filesystem>

#include "bench.h"
#include "core/base/deployment.h"
#include "engine/data/draw_ahead.h"
#include "engine/draw/screen.h"
#include "engine/ui/press.h"
#include "server/game_server.h"
#include "server/local_server.h"
#include "tools/tour/traveller.h"

using namespace engine;

namespace {

constexpr int mails = 1000;

// In milliseconds, sorted; the first frame includes the press.
std::vector<double> framesAfter(App& app, const std::string& button, int count) {
  std::vector<double> times;
  for (int i = 0; i < count; ++i) {
    const bench::ThreadWatch watch;
    if (const std::string problem = i == 0 && !button.empty() ? press(button) : ""; !problem.empty())
      throw Traveller::Stuck(problem);
    app.frame();
    screen().picture();
    times.push_back(watch.milliseconds());
  }
  std::ranges::sort(times);
  return times;
}

void measure(GameServer& game) {
  App app({.mode = RunMode::Offscreen});
  Traveller player(app, &game, "eng", {});
  player.arrive([](Account& account) {
    for (int i = 0; i < mails; ++i) account.send(RecordTypes::Place::EventWord, Goods().AddGold(1).AddChip(1));
  });
  bench::figure("lobby.frame", framesAfter(app, "", 300)[150], "ms", "<=3");
  bench::figure("lobby.notices_open", framesAfter(app, "Menu/Mailbox", 60).back(), "ms", "<=50");
  bench::figure("lobby.mail_open", framesAfter(app, "MailTab", 60).back(), "ms", "<=50");
  player.back();
  bench::figure("lobby.missions_open", framesAfter(app, "Menu/Missions", 60).back(), "ms", "<=50");
  player.back();
  for (const auto& [name, button] : {std::pair{"lobby.research_open", "Menu/Research"},
                                     {"lobby.offers_open", "Package"},
                                     {"lobby.attendance_open", "Stamp"},
                                     {"lobby.shop_open", "Shop"}}) {
    bench::figure(name, framesAfter(app, button, 60).back(), "ms", "<=50");
    player.back(1);
  }
  player.go("EventButton");
  bench::figure("lobby.events_open", framesAfter(app, "WordPoster", 60).back(), "ms", "<=50");
  player.back().go("Shop").go("NormalBallButton");
  bench::figure("lobby.ball_opening", framesAfter(app, "OpenButton", 240).back(), "ms", "<=50");
}

}  // namespace

int main() {
  engine::setDrawingAhead(true);  // as in a window
  const Path folder = std::filesystem::temp_directory_path() / "bench-lobby";
  std::filesystem::remove_all(folder);
  folders().data = folder / "data";
  folders().cache = folder / "cache";
  {
    const std::shared_ptr<GameServer> game = LocalServer::gameFor(folders().offered);
    const LocalServer server(LocalServer::everything(folders().offered, game), 0);
    deployment().patchServer = server.address();
    measure(*game);
  }
  std::filesystem::remove_all(folder);
}
