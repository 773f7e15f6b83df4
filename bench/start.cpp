// How long a player waits from the start of the process to the first picture.
#include "bench.h"
#include "engine/app/app.h"
#include "engine/data/draw_ahead.h"
#include "engine/data/packages.h"
#include "engine/draw/screen.h"
#include "engine/scene/world.h"

int main() {
  const engine::DrawingAhead ahead;  // draws pictures ahead, as a window does
  engine::App app({.mode = engine::RunMode::Offscreen});
  engine::addContentFolders();
  engine::loadScene("Gallery");
  app.frame();
  engine::screen().picture();
  bench::figure("engine.first_frame", bench::secondsSinceStart() * 1000, "ms", "<=300");
}
