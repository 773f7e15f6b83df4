// A small web server, on which the game server and the tests are built. Without a private key it only accepts
// connections from this machine. With one, other machines can connect, too, encrypted, if they know the fingerprint of
// the server's public key (server_key.h).
#pragma once

#include <chrono>
#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "engine/net/form.h"
#include "engine/net/web_socket.h"

namespace engine {

// Works, and calls its handlers, only inside poll(), run() or runFor(), on the caller's thread.
class HttpServer {
 public:
  struct Request {
    std::string method;  // "GET", "POST"
    std::string path;    // decoded, without the query; never contains a folder ".."
    http::Fields query;
    http::Fields form;  // URL-encoded or multipart
    std::vector<http::File> files;
    http::Fields headers;
    http::Fields cookies;
    std::string body;
  };
  struct Response {
    int status = 200;
    std::string body = {};
    std::string type = "text/plain; charset=utf-8";
    http::Fields headers = {};
    std::shared_ptr<const std::string> file = {};  // replaces the body, without a copy
  };
  using Handler = std::function<Response(const Request&)>;
  // Called when the socket is open. The server keeps the socket until its onClosed has been called.
  using SocketHandler = std::function<void(WebSocket& socket, const Request& request)>;

  // Port 0 takes a free one. Throws, with the reason, if the port can't be used.
  explicit HttpServer(Handler handler, int port = 0, const std::string& privateKey = "");  // from makePrivateKey
  ~HttpServer();

  void acceptSockets(const std::string& path, SocketHandler handler);
  void setLargestBody(std::size_t bytes);  // 16 MB at first; a larger one is answered with status 413
  int port() const;

  void poll();
  void run();                                   // until stop()
  bool runFor(std::chrono::milliseconds time);  // false once it is stopped
  void stop();                                  // can't be undone; may be called from another thread

 private:
  struct Impl;
  std::unique_ptr<Impl> impl_;
};

}  // namespace engine
