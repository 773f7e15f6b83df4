// The hero screen of a player who has everything: its slowest frame when it opens and turns to another hero, and a
// drawn frame while the list of heroes scrolls.
#include <filesystem>

#include "bench.h"
#include "core/base/deployment.h"
#include "engine/draw/screen.h"
#include "engine/scene/world.h"
#include "engine/ui/press.h"
#include "engine/ui/scroll_view.h"
#include "server/game_server.h"
#include "server/local_server.h"
#include "tools/tour/traveller.h"

using namespace engine;

namespace {

constexpr int copies = 20;  // of every mod and item: more than 2,000 in all
constexpr int frames = 60;

// Sorted. What is done before a frame counts with it.
std::vector<double> frameTimes(App& app, const std::function<void(int frame)>& act) {
  std::vector<double> times;
  for (int frame = 0; frame < frames; ++frame) {
    const bench::ThreadWatch watch;
    act(frame);
    app.frame();
    screen().picture();
    times.push_back(watch.milliseconds());
  }
  std::ranges::sort(times);
  return times;
}

double slowestAfter(App& app, const char* button) {
  return frameTimes(app,
                    [button](int frame) {
                      if (frame == 0 && !press(button).empty()) throw Traveller::Stuck(button);
                    })
      .back();
}

}  // namespace

int main() {
  const Path folder = std::filesystem::temp_directory_path() / "bench-heroes";
  std::filesystem::remove_all(folder);
  folders().data = folder / "data";
  folders().cache = folder / "cache";
  const std::shared_ptr<GameServer> game = LocalServer::gameFor(folders().offered);
  std::optional<LocalServer> server(std::in_place, LocalServer::everything(folders().offered, game), 0);
  deployment().patchServer = server->address();
  App app({.mode = RunMode::Offscreen});
  Traveller player(app, game.get(), "eng", folder);
  player.arrive(prepared::allHeroes() + prepared::stocked(copies));

  screen().picture();
  bench::figure("road.hero_screen_open", slowestAfter(app, "Menu/Heroes"), "ms", "<=50");
  bench::figure("road.hero_screen_change", slowestAfter(app, "Content/tobin"), "ms", "<=50");
  const Ref<ScrollView> list = findObject("HeroFaceView")->get<ScrollView>();
  const auto scroll = [&list](int frame) { list->setHorizontal(float(frame) / frames); };
  bench::figure("road.hero_screen_scroll", frameTimes(app, scroll)[frames / 2], "ms", "<=4");
  server.reset();  // it reads the traveller's calendar
  std::filesystem::remove_all(folder);
}
