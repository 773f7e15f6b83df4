// The hero screen, the inventories and the combination popup of a player who has everything: the slowest frame when
// each opens or shows something else, and a drawn frame while its list scrolls.
#include <filesystem>

#include "bench.h"
#include "core/base/deployment.h"
#include "data/player/hero_data.h"
#include "engine/data/draw_ahead.h"
#include "engine/draw/screen.h"
#include "engine/scene/world.h"
#include "engine/ui/press.h"
#include "engine/ui/scroll_view.h"
#include "heroes/inventory/mod_recommend_popup.h"
#include "server/game_server.h"
#include "server/local_server.h"
#include "tools/tour/traveller.h"

using namespace engine;

namespace {

constexpr int copies = 25;  // of every mod and item: more than 2,000 in all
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

double whileScrolling(App& app, const char* name) {
  const Ref<ScrollView> list = findShown(name)->get<ScrollView>();
  return frameTimes(app, [&list](int frame) { list->setVertical(1 - float(frame) / frames); })[frames / 2];
}

double adviceForFiveHeroes() {
  const bench::ThreadWatch watch;
  for (int hero = 1; hero <= 5; ++hero)
    for (int slot = 0; slot < HeroData::MOD_MAX; ++slot)
      if (!bestModFor(*HeroData::GET(hero), slot, BuffScript::ATTACK)) throw Traveller::Stuck("no mod is advised");
  return watch.milliseconds();
}

void measureInventories(App& app, Traveller& player) {
  bench::figure("road.mod_screen_open", slowestAfter(app, "Menu/Mods"), "ms", "<=50");
  bench::figure("road.mod_advice", adviceForFiveHeroes(), "ms", "<=5");
  player.back();
  bench::figure("road.item_screen_open", slowestAfter(app, "Menu/Items"), "ms", "<=50");
  bench::figure("road.item_screen_change", slowestAfter(app, "DivisionButton9"), "ms", "<=50");
  bench::figure("road.item_screen_scroll", whileScrolling(app, "Cells"), "ms", "<=4");
  bench::figure("road.combination_open", slowestAfter(app, "ToChipsButton"), "ms", "<=50");
  bench::figure("road.combination_change", slowestAfter(app, "ModSplit"), "ms", "<=50");
  bench::figure("road.combination_scroll", whileScrolling(app, "SourceScrollRect"), "ms", "<=4");
}

}  // namespace

int main() {
  engine::setDrawingAhead(true);  // as in a window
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
  measureInventories(app, player.back());
  server.reset();  // it reads the traveller's calendar
  std::filesystem::remove_all(folder);
}
