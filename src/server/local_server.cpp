#include "server/local_server.h"

#include <algorithm>
#include <stdexcept>

#include "server/game_server.h"
#include "server/patch_files.h"

using namespace engine;

namespace {

std::unique_ptr<HttpServer> listen(const HttpServer::Handler& handler, int port) {
  try {
    return std::make_unique<HttpServer>(handler, port);
  } catch (const std::runtime_error&) {
    return std::make_unique<HttpServer>(handler);
  }
}

}  // namespace

std::vector<LocalServer::Part> LocalServer::everything(const Path& packed) {
  const auto nod = [](const HttpServer::Request&) { return HttpServer::Response(); };
  const auto game = [server = std::make_shared<GameServer>()](const HttpServer::Request& request) {
    return (*server)(request);
  };
  return {
      {PatchFiles::path, PatchFiles(packed)},
      {"/New", nod},                  // every new player is welcome
      {"/Game/ClientLogWrite", nod},  // the client's own log says the same
      {"/Auth/", game},
      {"/Game/", game},
  };
}

LocalServer::LocalServer(std::vector<Part> parts, int port)
    : parts_(std::move(parts)),
      server_(listen([this](const HttpServer::Request& request) { return answer(request); }, port)),
      thread_([this] { server_->run(); }) {}

LocalServer::~LocalServer() {
  server_->stop();
  thread_.join();
}

std::string LocalServer::address() const { return "http://127.0.0.1:" + std::to_string(server_->port()); }

HttpServer::Response LocalServer::answer(const HttpServer::Request& request) const {
  const auto part = std::ranges::find_if(parts_, [&](const Part& p) { return request.path.starts_with(p.path); });
  if (part == parts_.end()) return {.status = 404};
  return part->answer(request);
}
