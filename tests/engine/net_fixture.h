// Fixture of network tests: servers and clients run by turns in one thread until a condition holds.
#pragma once

#include <arpa/inet.h>
#include <fcntl.h>
#include <gtest/gtest.h>
#include <netinet/in.h>
#include <sys/socket.h>
#include <unistd.h>

#include <chrono>
#include <cstdint>
#include <functional>
#include <string>
#include <thread>
#include <utility>

#include "engine/base/log.h"
#include "engine/net/http.h"
#include "engine/net/http_server.h"
#include "engine/net/web_socket.h"

// Accepts one connection and sends raw bytes, for what a proper server never sends.
class RawPeer {
 public:
  RawPeer() : listener(socket(AF_INET, SOCK_STREAM | SOCK_NONBLOCK, 0)) {
    sockaddr_in at{.sin_family = AF_INET, .sin_port = 0, .sin_addr = {htonl(INADDR_LOOPBACK)}, .sin_zero = {}};
    socklen_t size = sizeof at;
    bind(listener, reinterpret_cast<sockaddr*>(&at), size);
    listen(listener, 1);
    getsockname(listener, reinterpret_cast<sockaddr*>(&at), &size);
    address = "127.0.0.1:" + std::to_string(ntohs(at.sin_port));
  }
  ~RawPeer() {
    closeConnection();
    close(listener);
  }

  void poll() {
    if (wire < 0) wire = accept4(listener, nullptr, nullptr, SOCK_NONBLOCK);
    char bytes[4096];
    for (ssize_t count; wire >= 0 && (count = recv(wire, bytes, sizeof bytes, 0)) > 0;) received.append(bytes, count);
  }

  // False once the client has closed the connection.
  bool isConnected() const {
    char byte;
    return wire >= 0 && recv(wire, &byte, 1, MSG_PEEK) != 0;
  }

  void write(std::string_view bytes) {
    ASSERT_EQ(::send(wire, bytes.data(), bytes.size(), MSG_NOSIGNAL), ssize_t(bytes.size()));
  }

  void closeConnection() {
    if (wire >= 0) close(wire);
    wire = -1;
  }

  std::string address;
  std::string received;

 private:
  int listener;
  int wire = -1;
};

// A client that sends raw bytes and doesn't read the reply.
class RawClient {
 public:
  explicit RawClient(int port) : wire(socket(AF_INET, SOCK_STREAM, 0)) {
    const sockaddr_in at{AF_INET, htons(std::uint16_t(port)), {htonl(INADDR_LOOPBACK)}, {}};
    connect(wire, reinterpret_cast<const sockaddr*>(&at), sizeof at);
  }
  RawClient(const RawClient&) = delete;
  ~RawClient() { close(wire); }

  void say(std::string_view bytes) const {
    ASSERT_EQ(::send(wire, bytes.data(), bytes.size(), MSG_NOSIGNAL), ssize_t(bytes.size()));
  }
  void askForSocket(const std::string& path) const {
    say("GET " + path +
        " HTTP/1.1\r\nHost: here\r\nUpgrade: websocket\r\nConnection: Upgrade\r\n"
        "Sec-WebSocket-Version: 13\r\nSec-WebSocket-Key: dGhlIHNhbXBsZSBub25jZQ==\r\n\r\n");
  }
  bool isAnswered() const {
    char byte;
    return recv(wire, &byte, 1, MSG_PEEK | MSG_DONTWAIT) == 1;
  }

 private:
  int wire;
};

class NetTest : public testing::Test {
 protected:
  NetTest() {
    engine::setLogOutput(false);
    listener = engine::addLogListener(
        [this](std::string_view text, std::string_view, engine::LogLevel) { logged.emplace_back(text); });
  }
  ~NetTest() override {
    engine::http::cancelAll();
    engine::removeLogListener(listener);
    engine::setLogOutput(true);
  }

  void until(const std::function<bool()>& holds) {
    const auto limit = std::chrono::steady_clock::now() + std::chrono::seconds(20);
    while (!holds()) {
      ASSERT_LT(std::chrono::steady_clock::now(), limit) << "it never came";
      server.poll();
      engine::http::poll();
      engine::WebSocket::pollAll();
      peer.poll();
      std::this_thread::sleep_for(std::chrono::microseconds(50));  // leaves the processor to others
    }
  }

  std::string url(const std::string& path) { return "http://127.0.0.1:" + std::to_string(server.port()) + path; }
  std::string socketUrl(const std::string& path) { return "ws://127.0.0.1:" + std::to_string(server.port()) + path; }

  engine::HttpServer::Handler handler = [](const auto&) { return engine::HttpServer::Response{.status = 404}; };
  engine::HttpServer server{[this](const auto& request) { return handler(request); }};
  RawPeer peer;
  std::vector<std::string> logged;

 private:
  int listener;
};
