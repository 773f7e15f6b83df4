// The client program.
#include <SDL2/SDL_messagebox.h>
#include <sys/stat.h>

#include <csignal>
#include <cstdio>
#include <cstdlib>
#include <stdexcept>
#include <string>

#include "app/start/game_start_manager.h"
#include "core/assets/edited_content.h"
#include "core/base/deployment.h"
#include "engine/app/app.h"
#include "engine/base/files.h"
#include "engine/base/folder_lock.h"
#include "engine/base/log.h"
#include "engine/base/number.h"
#include "engine/data/own_packages.h"
#include "engine/data/packages.h"
#include "engine/device/device.h"
#include "engine/net/server_key.h"
#include "engine/scene/world.h"
#include "net/credentials.h"
#include "net/known_servers.h"
#include "net/server_clock.h"
#include "server/game_server.h"
#include "server/host.h"
#include "server/local_server.h"

using namespace engine;

namespace {

struct Options {
  AppOptions app{.mode = RunMode::Window, .title = "Spilled Ink"};
  std::string scene;
  std::optional<int> serverPort;
  std::string data;  // the option --data as the player needs it to join this folder's server; empty if not given
};

int portIn(const std::string& text) {
  const int port = parseInt(text).value_or(-1);
  if (port < 0 || port > UINT16_MAX) throw std::runtime_error("A port is a number from 0 to 65535, not " + text + ".");
  return port;
}

Options read(int count, char** arguments) {
  Options options;
  std::string server;
  for (int i = 1; i < count; ++i) {
    const std::string name = arguments[i];
    const auto value = [&]() -> std::string {
      if (++i == count) throw std::runtime_error(name + " needs a value.");
      return arguments[i];
    };
    if (name == "--full-screen") {
      options.app.fullScreen = true;
    } else if (name == "--data") {
      folders().data = value();
      options.data = " --data \"" + folders().data.string() + '"';
    } else if (name == "--server") {
      server = value();
    } else if (name == "--serve") {
      options.serverPort = portIn(value());
    } else if (name == "--developer") {
      deployment().developerLogin = true;
    } else if (name == "--scene") {
      options.scene = value();
    } else {
      throw std::runtime_error("There is no option " + name + "; ./run --help names them.");
    }
  }
  if (!server.empty()) {
    deployment().patchServer = known_servers::enter(server);
    deployment().isOfficialServer = false;
  }
  return options;
}

// If the display goes away, its library ends the program at once by std::exit. Lets the accounts be complete in their
// file even then.
void mergeAtExit(const std::shared_ptr<GameServer>& game) {
  static std::weak_ptr<GameServer> running;
  running = game;
  std::atexit([] {
    if (const std::shared_ptr<GameServer> game = running.lock())
      guarded("merging the accounts", [&] { game->database.merge(); });
  });
}

std::unique_ptr<LocalServer> startOwnServer() {
  server_clock::run();
  const std::shared_ptr<GameServer> game = LocalServer::gameFor(folders().offered);
  mergeAtExit(game);
  GameStartManager::restoredCopy = game->database.restoredCopy();
  auto server = std::make_unique<LocalServer>(LocalServer::everything(folders().offered, game));
  server->useForClient();
  return server;
}

int serve(int port, const std::string& dataOption) {
  sigset_t ends;
  sigemptyset(&ends);
  sigaddset(&ends, SIGINT);
  sigaddset(&ends, SIGTERM);
  if (std::signal(SIGHUP, SIG_DFL) == SIG_IGN)
    std::signal(SIGHUP, SIG_IGN);  // started by nohup, so the server outlasts its terminal
  else
    sigaddset(&ends, SIGHUP);
  pthread_sigmask(SIG_BLOCK, &ends, nullptr);  // inherited by the server's thread
  std::signal(SIGPIPE, SIG_IGN);               // so that the server goes on when its output is closed
  LocalServer::allowManyPlayers();
  const FolderLock accounts(folders().data / "server",
                            "Close it first, and then join the server by the command that this prints.");
  server_clock::run();
  const PatchFiles offered(folders().offered);
  const std::shared_ptr<GameServer> game = LocalServer::gameFor(offered);
  const std::string privateKey = host::privateKey(*game);
  const std::string key = keyOf(privateKey);
  const LocalServer server(LocalServer::everything(offered, game), port, LocalServer::WithoutPort::Throw, privateKey);
  guarded("remembering this server", [&] { known_servers::rememberOwn(key, server.port()); });
  std::fputs(host::invitation(server.port(), key, dataOption).c_str(), stdout);
  if (deployment().developerLogin) std::puts("--developer: whoever comes may log in as anybody.");
  std::fflush(stdout);
  int signal = 0;
  sigwait(&ends, &signal);
  return 0;
}

// Lets the client end properly when its terminal is closed: SDL handles SIGTERM.
void endWithTerminal() {
  const auto before = std::signal(SIGHUP, [](int) { std::raise(SIGTERM); });
  if (before == SIG_IGN) std::signal(SIGHUP, SIG_IGN);  // started by nohup
}

int play(const Options& options) {
  endWithTerminal();
  // Two programs on the same files would overwrite each other's progress.
  const FolderLock data(folders().data);
  device();  // creates and saves the id of a new device
  std::optional<FolderLock> accounts;
  std::unique_ptr<LocalServer> server;
  std::optional<OwnPackages> own;
  if (deployment().patchServer.empty()) {
    // If another process has locked this folder, it is a server started with --serve: a client would have locked the
    // data folder, too.
    accounts.emplace(folders().data / "server",
                     "Join it with ./run --server " + known_servers::ownAddress() + options.data);
    server = startOwnServer();
    if (const std::string last = known_servers::last(); !last.empty())
      std::printf("You play on your own server. For your friends' one: ./run --server %s%s\n", last.c_str(),
                  options.data.c_str());
  } else {
    // A server that is new to the player gets an id for him, which has to be saved before he begins a game there.
    if (!deployment().isOfficialServer) Credentials(deployment().patchServer + '/').device();
    server_clock::follow();
    own.emplace(folders().offered);
  }
  App app(options.app);
  if (!options.scene.empty()) {
    addContentFolders();
    editedContent = folders().content;
  }
  if (!loadScene(options.scene.empty() ? "GameStart" : options.scene)) return 1;  // the log says why
  app.run();
  return 0;
}

// Shows an error in a message box, too, because a client that was started by an icon has no terminal.
int playOrTellWhyNot(const Options& options) {
  try {
    return play(options);
  } catch (const std::exception& problem) {
    std::fprintf(stderr, "client: %s\n", problem.what());
    SDL_ShowSimpleMessageBox(SDL_MESSAGEBOX_INFORMATION, options.app.title.c_str(), problem.what(), nullptr);
    return 1;
  }
}

}  // namespace

int main(int count, char** arguments) {
  umask(077);  // only the owner can read accounts, keys and settings
  try {
    const Options options = read(count, arguments);
    if (options.serverPort) return serve(*options.serverPort, options.data);
    return playOrTellWhyNot(options);
  } catch (const std::exception& problem) {
    std::fprintf(stderr, "client: %s\n", problem.what());
    return 1;
  }
}
