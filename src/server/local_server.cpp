/*
 * Serves several parts of the game through one HTTP server, driven by a loop on its own thread. A
 * request goes to the first part whose path begins it, while web sockets and regular ticks go to
 * the parts that ask for them. The constructor sets all this up before it starts the thread, and
 * the destructor stops the server and waits for the thread.
 */
#include "server/local_server.h"

#include <sys/resource.h>

#include <algorithm>
#include <stdexcept>

#include "core/base/deployment.h"
#include "engine/data/assets.h"
#include "net/credentials.h"
#include "server/community/socket_server.h"
#include "server/game_server.h"
#include "server/sign_in.h"

using namespace engine;

namespace {

constexpr std::size_t largestBody = 256 << 10;  // bytes; the report of a battle is the largest

// The second attempt passes on the handler alone, without the port or the private key. A caller
// that depends on either must choose Throw.
std::unique_ptr<HttpServer> listen(const HttpServer::Handler& handler, int port, LocalServer::WithoutPort way,
                                   const std::string& privateKey) {
  try {
    return std::make_unique<HttpServer>(handler, port, privateKey);
  } catch (const std::runtime_error&) {
    if (way == LocalServer::WithoutPort::Throw) throw;
    return std::make_unique<HttpServer>(handler);
  }
}

}  // namespace

// Both packages must be on offer, as package() throws for a missing one. The source of the tables
// lives only until the game is constructed, while that of the battle is handed over to it.
std::shared_ptr<GameServer> LocalServer::gameFor(const PatchFiles& offered) {
  const auto game =
      std::make_shared<GameServer>(*offered.package("tables"), offered.package("battle"), folders().data / "server");
  game->allowsDeveloperLogin = deployment().developerLogin;
  return game;
}

std::vector<LocalServer::Part> LocalServer::everything(const PatchFiles& offered,
                                                       const std::shared_ptr<GameServer>& game) {
  std::vector<Part> parts = partsOf(game);
  parts.push_back({PatchFiles::path, offered});
  return parts;
}

// The handlers hold copies of the shared pointer, so the game lives at least as long as the parts.
std::vector<LocalServer::Part> LocalServer::partsOf(const std::shared_ptr<GameServer>& game) {
  const auto nod = [](const HttpServer::Request&) { return HttpServer::Response(); };
  const auto play = [game](const HttpServer::Request& request) { return (*game)(request); };
  const auto talk = [game](WebSocket& socket, const HttpServer::Request& request) {
    game->sockets->accept(socket, request);
  };
  // The order matters, because the first matching prefix wins: "/Game/ClientLogWrite" must stand
  // before "/Game/", or the game would get those requests.
  return {
      {"/New", nod},                  // a device's first start; nothing to do
      {"/Game/ClientLogWrite", nod},  // not needed, as the client has the same in its own log
      {"/Auth/", play},
      {"/Game/", play},
      {"/TestLogin", play},
      {SocketServer::chatPath, nod, talk},
      {SocketServer::conquestPath, nod, talk, [game] { game->sockets->advanceTime(); }},
  };
}

void LocalServer::allowManyPlayers() {
  rlimit files;
  if (getrlimit(RLIMIT_NOFILE, &files) != 0) return;
  // A process may raise its soft limit up to the hard one without special rights.
  files.rlim_cur = files.rlim_max;
  setrlimit(RLIMIT_NOFILE, &files);
}

LocalServer::LocalServer(std::vector<Part> parts, int port, WithoutPort way, const std::string& privateKey)
    : parts_(std::move(parts)),
      server_(listen([this](const HttpServer::Request& request) { return answer(request); }, port, way, privateKey)) {
  server_->setLargestBody(largestBody);
  for (const Part& part : parts_)
    if (part.accept) server_->acceptSockets(part.path, part.accept);
  // The thread starts last, since run() uses parts_ and server_ at once.
  thread_ = std::thread([this] { run(); });
}

// Ticks come between two rounds of the server, so a slow one holds up the next round. The loop
// ends when runFor returns false.
void LocalServer::run() const {
  while (server_->runFor(std::chrono::milliseconds(100)))
    for (const Part& part : parts_)
      if (part.tick) guarded("the server's clock", part.tick);
}

LocalServer::~LocalServer() {
  server_->stop();
  // Destroying a thread that was not joined would end the program, and run() must be over before
  // the members it uses go away.
  thread_.join();
}

// Asks the server for its port, as it may have taken another than the one requested.
std::string LocalServer::address() const { return "http://127.0.0.1:" + std::to_string(server_->port()); }

void LocalServer::useForClient() const { deployment().patchServer = Credentials::ownServer = address(); }

HttpServer::Response LocalServer::answer(const HttpServer::Request& request) const {
  const auto part = std::ranges::find_if(parts_, [&](const Part& p) { return request.path.starts_with(p.path); });
  if (part == parts_.end()) return {.status = 404};
  return part->answer(request);
}
