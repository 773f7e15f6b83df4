// A small web server: the game server and the tests are built on it. Without a key it is for this machine alone; with
// one it lets others in, who must speak encrypted with it.
#pragma once

#include <chrono>
#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "engine/net/form.h"
#include "engine/net/web_socket.h"

namespace engine {

// It works, and calls its handlers, only inside poll() or run(): on the caller's thread, or on one that it is given.
class HttpServer {
 public:
  struct Request {
    std::string method;  // "GET", "POST"
    std::string path;    // decoded, without the query; never climbs out with ".."
    http::Fields query;
    http::Fields form;  // URL-encoded or multipart
    std::vector<http::File> files;
    http::Fields headers;
    http::Fields cookies;
    std::string body;
    int port = 0;              // of the server, on which it came
    std::string network = {};  // of the client; see networkOf in crowd.h
  };
  struct Response {
    int status = 200;
    std::string body = {};
    std::string type = "text/plain; charset=utf-8";
    http::Fields headers = {};
    std::shared_ptr<const std::string> file = {};  // in the place of a body, for all who ask for it
  };
  using Handler = std::function<Response(const Request&)>;
  // Called when the socket is open. The server keeps the socket until its onClosed has been called.
  using SocketHandler = std::function<void(WebSocket& socket, const Request& request)>;

  // Port 0 takes a free one. Throws when it can't listen, with the reason.
  explicit HttpServer(Handler handler, int port = 0, const std::string& privateKey = "");  // of makePrivateKey
  ~HttpServer();

  void acceptSockets(const std::string& path, SocketHandler handler);
  void setLargestBody(std::size_t bytes);  // 16 MB at first; a larger one is answered with status 413
  int port() const;

  void poll();
  void run();                                   // until stop()
  bool runFor(std::chrono::milliseconds time);  // false once it is stopped
  void stop();                                  // for good; may be called from another thread

 private:
  struct Impl;
  std::unique_ptr<Impl> impl_;
};

}  // namespace engine
