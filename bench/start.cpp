// How long a player waits from the start of the process to the first picture.
#include <unistd.h>

#include <ctime>
#include <fstream>
#include <string>

#include "bench.h"
#include "engine/app/app.h"
#include "engine/data/packages.h"
#include "engine/draw/screen.h"
#include "engine/scene/world.h"

namespace {

// The kernel notes when a process began, in ticks since the machine's start.
double secondsSinceStart() {
  std::ifstream file("/proc/self/stat");
  std::string word;
  for (int i = 0; i < 22; ++i) file >> word;
  timespec now;
  clock_gettime(CLOCK_BOOTTIME, &now);
  return double(now.tv_sec) + double(now.tv_nsec) * 1e-9 - std::stod(word) / double(sysconf(_SC_CLK_TCK));
}

}  // namespace

int main() {
  engine::App app({.mode = engine::RunMode::Offscreen});
  engine::addContentFolders();
  engine::loadScene("Gallery");
  app.frame();
  engine::screen().picture();
  bench::figure("engine.first_frame", secondsSinceStart() * 1000, "ms", "<=300");
}
