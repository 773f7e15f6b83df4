// A small web server for one machine: the local game server and the tests are built on it.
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
    int port = 0;  // of the server, on which it came
  };
  struct Response {
    int status = 200;
    std::string body = {};
    std::string type = "text/plain; charset=utf-8";
    http::Fields headers = {};
  };
  using Handler = std::function<Response(const Request&)>;
  // Called when the socket is open. The server keeps the socket until its onClosed has been called.
  using SocketHandler = std::function<void(WebSocket& socket, const Request& request)>;

  // Port 0 takes a free one. Throws when it can't listen, with the reason.
  explicit HttpServer(Handler handler, int port = 0, const std::string& host = "127.0.0.1");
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
