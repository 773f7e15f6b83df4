// Times of the layout editor with its largest grid.
#include "bench.h"
#include "engine/app/app.h"
#include "engine/draw/screen.h"
#include "engine/scene/world.h"
#include "tools/layout/map_tool_manager.h"
#include "tools/layout/map_tool_tile_manager.h"
#include "tour/editor_driver.h"

using namespace engine;

namespace {

// Runs the work a single time, which suits loading and saving a whole map.
template <class Work>
double milliseconds(Work work) {
  const bench::Stopwatch watch;
  work();
  return watch.milliseconds();
}

}  // namespace

int main() {
  App app({.mode = RunMode::Offscreen});
  // Stays alive until main() ends, and so past the SaveFile() below.
  const ScratchContent copies;
  loadScene("MapTool");
  app.frame();
  findFirst<MapToolTileManager>()->openMapEditor();
  app.frame();
  screen().resize(1280, 720, false);
  MapToolManager& editor = *findFirst<MapToolManager>();
  // Loads another map first, so that one-time costs of the editor don't fall into the timed load.
  editor.LoadJsonfile("1-1.json");
  app.frames(3);

  // The three frames belong to the load: they count what the editor still does after
  // LoadJsonfile() returns.
  const auto load = [&] {
    editor.LoadJsonfile("war_defence.json");
    app.frames(3);
  };
  bench::figure("road.editor_load", milliseconds(load), "ms", "<=200");
  bench::figure("road.editor_save", milliseconds([&] { editor.SaveFile("war_defence.json"); }), "ms", "<=200");

  // Asks for the picture as well, so that the time covers drawing and not just the update.
  const auto draw = [&] {
    app.frame();
    screen().picture();
  };
  bench::figure("road.editor_frame", bench::nanoseconds(draw) / 1e6, "ms", "<=8");
}
