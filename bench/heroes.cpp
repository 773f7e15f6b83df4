// The hero screen, the inventories and the combination popup of a player who has everything: the slowest frame when
// each opens or shows something else, and a drawn frame while its list scrolls.

#include "bench.h"
#include "data/player/hero_data.h"
#include "engine/draw/screen.h"
#include "engine/scene/world.h"
#include "engine/ui/press.h"
#include "engine/ui/scroll_view.h"
#include "heroes/inventory/mod_recommend_popup.h"
#include "visit.h"

using namespace engine;

namespace {

constexpr int copies = 25;  // of every mod and item: more than 2,000 in all
constexpr int frames = 60;

// The list is looked up once, before any timing, but each move of it counts, since `drawnFrame`
// starts its watch before it calls `before`. The position runs from 1 down to 1 - 59/60, so it
// stops just short of 0. Of the 60 sorted times, the median is the one at index 60 * 50 / 100 =
// 30.
double whileScrolling(App& app, const char* name) {
  const Ref<ScrollView> list = findShown(name)->get<ScrollView>();
  return bench::drawnFrames(app, frames, [&list](int frame) { list->setVertical(1 - float(frame) / frames); }).median();
}

// Returns the time of all five heroes' slots together, not of one search. A slot without advice
// throws, so that a search that finds nothing can't pass as a fast one.
double adviceForFiveHeroes() {
  const bench::ThreadWatch watch;
  for (int hero = 1; hero <= 5; ++hero)
    for (int slot = 0; slot < HeroData::MOD_MAX; ++slot)
      if (!bestModFor(*HeroData::GET(hero), slot, BuffScript::ATTACK)) throw TourDriver::Stuck("no mod is advised");
  return watch.milliseconds();
}

// The order matters: each figure starts from the screen that the one before has left. The item
// list therefore scrolls in the division just chosen, and the combination popup opens from the
// item screen.
void measureInventories(App& app, TourDriver& player) {
  bench::figure("road.mod_screen_open", bench::slowestAfter(app, "Menu/Mods"), "ms", "<=50");
  bench::figure("road.mod_advice", adviceForFiveHeroes(), "ms", "<=5");
  player.back();
  bench::figure("road.item_screen_open", bench::slowestAfter(app, "Menu/Items"), "ms", "<=50");
  bench::figure("road.item_screen_change", bench::slowestAfter(app, "DivisionButton9"), "ms", "<=50");
  bench::figure("road.item_screen_scroll", whileScrolling(app, "Cells"), "ms", "<=4");
  bench::figure("road.combination_open", bench::slowestAfter(app, "ToChipsButton"), "ms", "<=50");
  bench::figure("road.combination_change", bench::slowestAfter(app, "ModSplit"), "ms", "<=50");
  bench::figure("road.combination_scroll", whileScrolling(app, "SourceScrollRect"), "ms", "<=4");
}

}  // namespace

int main() {
  bench::Visit visit;
  TourDriver& player = visit.player();
  App& app = player.app();
  player.arrive(prepared::allHeroes() + prepared::stocked(copies));

  // Draws once ahead, so that drawing still due from the arrival doesn't count towards the first
  // opening.
  screen().picture();
  bench::figure("road.hero_screen_open", bench::slowestAfter(app, "Menu/Heroes"), "ms", "<=50");
  bench::figure("road.hero_screen_change", bench::slowestAfter(app, "Content/tobin"), "ms", "<=50");
  const Ref<ScrollView> list = findObject("HeroFaceView")->get<ScrollView>();
  const auto scroll = [&list](int frame) { list->setHorizontal(float(frame) / frames); };
  bench::figure("road.hero_screen_scroll", bench::drawnFrames(app, frames, scroll).median(), "ms", "<=4");
  // The argument is evaluated before the call, so the hero screen is left before the first
  // inventory is timed.
  measureInventories(app, player.back());
}
