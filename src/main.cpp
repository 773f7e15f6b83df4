// The client program.
#include <unistd.h>

#include <cstdio>
#include <cstring>
#include <exception>
#include <string>

#include "core/base/deployment.h"
#include "engine/app/app.h"
#include "engine/base/application.h"
#include "engine/base/files.h"
#include "engine/base/number.h"
#include "engine/data/packages.h"
#include "engine/scene/world.h"
#include "server/local_server.h"
#include "tour.h"

using namespace engine;

namespace {

constexpr const char* usage =
    "usage: client [--server http://HOST:PORT] [--size WIDTHxHEIGHT] [--full-screen] [--data FOLDER] [--developer]\n"
    "       client --serve PORT     is the server alone, until it is interrupted\n"
    "       client --scene NAME     opens another scene than the first, with all content at hand\n"
    "       client --tour FOLDER [--language kor|eng|spa|chi] [--size WIDTHx720]\n"
    "                               plays by itself without a display and saves pictures there: in that language,\n"
    "                               or else in all of them, on a narrow and on a wide screen\n";

struct Options {
  AppOptions app{.mode = RunMode::Window, .title = std::string(applicationName)};
  std::string scene;
  std::string tour, tourLanguage;
  std::optional<int> serverPort;
};

// None when something isn't understood.
std::optional<Options> read(int count, char** arguments) {
  Options options;
  for (int i = 1; i < count; ++i) {
    const std::string_view name = arguments[i];
    const bool more = i + 1 < count;
    if (name == "--full-screen") {
      options.app.fullScreen = true;
    } else if (name == "--server" && more) {
      deployment().patchServer = arguments[++i];
    } else if (name == "--serve" && more) {
      options.serverPort = parseInt(arguments[++i]);
      if (!options.serverPort || *options.serverPort < 0 || *options.serverPort > UINT16_MAX) return {};
    } else if (name == "--developer") {
      deployment().developerLogin = true;
    } else if (name == "--scene" && more) {
      options.scene = arguments[++i];
    } else if (name == "--data" && more) {
      folders().data = arguments[++i];
    } else if (name == "--size" && more) {
      if (std::sscanf(arguments[++i], "%dx%d", &options.app.width, &options.app.height) != 2) return {};
    } else if (name == "--tour" && more) {
      options.tour = arguments[++i];
    } else if (name == "--language" && more) {
      options.tourLanguage = arguments[++i];
    } else {
      return {};
    }
  }
  return options;
}

// None when the settings name another one.
std::unique_ptr<LocalServer> ownServer() {
  if (!deployment().patchServer.empty()) return nullptr;
  auto server = std::make_unique<LocalServer>(LocalServer::everything(folders().offered));
  deployment().patchServer = server->address();
  return server;
}

// The server has nothing to save at its end, so any signal may bring that about.
int serve(int port) {
  const LocalServer server(LocalServer::everything(folders().offered), port);
  if (port != 0 && server.port() != port) throw std::runtime_error("port " + std::to_string(port) + " is in use");
  std::printf("Play with --server %s\n", server.address().c_str());
  std::fflush(stdout);
  for (;;) pause();
}

bool playTours(const Options& options) {
  if (!options.tourLanguage.empty())
    return Tour{folders().offered, options.tour, options.tourLanguage, options.app.width}.play();
  for (const std::string language : Tour::languages)
    for (const int width : Tour::widths)
      if (!Tour{folders().offered, Path(options.tour) / (language + "-" + std::to_string(width)), language, width}
               .play())
        return false;
  return true;
}

}  // namespace

int main(int count, char** arguments) {
  const std::optional<Options> options = read(count, arguments);
  if (!options) {
    std::fputs(usage, stderr);
    return 2;
  }
  try {
    if (options->serverPort) return serve(*options->serverPort);
    if (!options->tour.empty()) return playTours(*options) ? 0 : 1;
    const std::unique_ptr<LocalServer> server = ownServer();
    App app(options->app);
    if (!options->scene.empty()) addContentFolders();
    if (!loadScene(options->scene.empty() ? "GameStart" : options->scene)) return 1;  // the log says why
    app.run();
    return 0;
  } catch (const std::exception& problem) {
    std::fprintf(stderr, "client: %s\n", problem.what());
    return 1;
  }
}
