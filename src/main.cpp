// The client program.
#include <cstdio>
#include <cstring>
#include <exception>
#include <string>

#include "engine/app/app.h"
#include "engine/base/application.h"
#include "engine/base/files.h"
#include "engine/data/packages.h"
#include "engine/scene/world.h"
#include "tour.h"

using namespace engine;

namespace {

constexpr const char* usage =
    "usage: client [--scene NAME] [--size WIDTHxHEIGHT] [--full-screen] [--data FOLDER]\n"
    "       client --tour FOLDER    plays by itself without a display and saves pictures there\n";

struct Options {
  AppOptions app{.mode = RunMode::Window, .title = std::string(applicationName)};
  std::string scene = "Gallery";
  std::string tour;
};

// None when something isn't understood.
std::optional<Options> read(int count, char** arguments) {
  Options options;
  for (int i = 1; i < count; ++i) {
    const std::string_view name = arguments[i];
    const bool more = i + 1 < count;
    if (name == "--full-screen") {
      options.app.fullScreen = true;
    } else if (name == "--scene" && more) {
      options.scene = arguments[++i];
    } else if (name == "--data" && more) {
      folders().data = arguments[++i];
    } else if (name == "--size" && more) {
      if (std::sscanf(arguments[++i], "%dx%d", &options.app.width, &options.app.height) != 2) return {};
    } else if (name == "--tour" && more) {
      options.tour = arguments[++i];
      options.app.mode = RunMode::Offscreen;
    } else {
      return {};
    }
  }
  return options;
}

}  // namespace

int main(int count, char** arguments) {
  const std::optional<Options> options = read(count, arguments);
  if (!options) {
    std::fputs(usage, stderr);
    return 2;
  }
  try {
    App app(options->app);
    addContentFolders();
    if (!options->tour.empty()) return playTour(app, options->tour) ? 0 : 1;
    loadScene(options->scene);
    app.run();
    return 0;
  } catch (const std::exception& problem) {
    std::fprintf(stderr, "client: %s\n", problem.what());
    return 1;
  }
}
