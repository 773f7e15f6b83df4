// The servers that the game needs, beside the client on one machine. They answer on a thread of their own for as long
// as this lives.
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
  // Answers every request whose path begins so.
  struct Part {
    std::string path;
    engine::HttpServer::Handler answer;
    engine::HttpServer::SocketHandler accept = {};  // web sockets to this very path
    std::function<void()> tick = {};                // several times a second
  };

  // All that the client asks for. What players achieve is kept below the program's data.
  static std::vector<Part> everything(const PatchFiles& offered) { return everything(offered, gameFor(offered)); }
  static std::vector<Part> everything(const PatchFiles& offered, const std::shared_ptr<GameServer>& game);
  // The same without the content.
  static std::vector<Part> partsOf(const std::shared_ptr<GameServer>& game);
  static std::shared_ptr<GameServer> gameFor(const PatchFiles& offered);

  // Another program may have the usual port.
  static constexpr int usualPort = 8088;
  enum class WithoutPort { TakeAnother, Throw };
  // With a private key it lets other machines in.
  explicit LocalServer(std::vector<Part> parts, int port = usualPort, WithoutPort way = WithoutPort::TakeAnother,
                       const std::string& privateKey = "");
  ~LocalServer();

  // Each holds several sockets, and a program may often open only 1,024 files until it asks for more.
  static void allowManyPlayers();

  int port() const { return server_->port(); }
  std::string address() const;  // "http://127.0.0.1:8088"
  // The client of this program plays here, and knows the server for its own.
  void welcomeClient() const;

 private:
  void run() const;
  engine::HttpServer::Response answer(const engine::HttpServer::Request& request) const;

  const std::vector<Part> parts_;
  std::unique_ptr<engine::HttpServer> server_;
  std::thread thread_;
};
