// Runs the game's servers on a thread of their own until this object is destroyed.
//   LocalServer server(LocalServer::everything(folders().offered));
#pragma once

#include <string>
#include <thread>
#include <vector>

#include "engine/net/http_server.h"
#include "server/patch_files.h"

class GameServer;

class LocalServer {
 public:
  // Answers every request whose path begins with `path`.
  struct Part {
    std::string path;
    engine::HttpServer::Handler answer;
    engine::HttpServer::SocketHandler accept = {};  // for web sockets to exactly this path
    std::function<void()> tick = {};                // called several times a second
  };

  // Returns all parts that a client needs. The accounts are stored in the program's data folder.
  static std::vector<Part> everything(const PatchFiles& offered) { return everything(offered, gameFor(offered)); }
  static std::vector<Part> everything(const PatchFiles& offered, const std::shared_ptr<GameServer>& game);
  // Returns the parts without the patch server.
  static std::vector<Part> partsOf(const std::shared_ptr<GameServer>& game);
  static std::shared_ptr<GameServer> gameFor(const PatchFiles& offered);

  // The usual port, and what to do if another program uses it.
  static constexpr int usualPort = 8088;
  enum class WithoutPort { TakeAnother, Throw };
  // With a private key it accepts connections from other machines.
  explicit LocalServer(std::vector<Part> parts, int port = usualPort, WithoutPort way = WithoutPort::TakeAnother,
                       const std::string& privateKey = "");
  ~LocalServer();

  // Raises the limit of open files, which is often 1,024: each player needs several sockets.
  static void allowManyPlayers();

  int port() const { return server_->port(); }
  std::string address() const;  // "http://127.0.0.1:8088"
  // Makes the client in this process use this server as its own.
  void useForClient() const;

 private:
  void run() const;
  engine::HttpServer::Response answer(const engine::HttpServer::Request& request) const;

  const std::vector<Part> parts_;
  std::unique_ptr<engine::HttpServer> server_;
  std::thread thread_;
};
