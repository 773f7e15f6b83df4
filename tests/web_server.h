// Web server on its own thread, because the application waits for replies.
#pragma once

#include <mutex>
#include <string>
#include <thread>
#include <utility>
#include <vector>

#include "engine/net/http_server.h"

// The handler runs on the server's thread, while the test collects the recorded requests from its
// own.
class WebServer {
 public:
  explicit WebServer(engine::HttpServer::Handler handler, const std::string& privateKey = "", int port = 0)
      : server_(
            [this, handler = std::move(handler)](const auto& request) {
              // Held during the handler too, so the handler must not call takeRequests: the mutex
              // can't be locked twice by one thread.
              const std::scoped_lock lock(mutex_);
              requests_.push_back(request);
              return handler(request);
            },
            port, privateKey) {}
  ~WebServer() {
    // Must come before join, which waits for run to return.
    server_.stop();
    thread_.join();
  }

  std::string address() const { return "http://127.0.0.1:" + std::to_string(server_.port()) + "/"; }
  // Returns the requests received since the last call.
  std::vector<engine::HttpServer::Request> takeRequests() {
    const std::scoped_lock lock(mutex_);
    return std::exchange(requests_, {});
  }

 private:
  std::mutex mutex_;
  std::vector<engine::HttpServer::Request> requests_;
  engine::HttpServer server_;
  // Declared last, so that the thread starts when the members it uses exist.
  std::thread thread_{[this] { server_.run(); }};
};
