// A web socket: a client's connection to a "ws://" or "wss://" address, or one that HttpServer has accepted.
#pragma once

#include <chrono>
#include <functional>
#include <memory>
#include <string>
#include <string_view>

namespace engine {

class WebSocket {
 public:
  explicit WebSocket(std::string address);  // not yet connected
  ~WebSocket();                             // closes it; no event comes any more
  WebSocket(const WebSocket&) = delete;
  WebSocket& operator=(const WebSocket&) = delete;

  // Called inside pollAll(), or, for an accepted socket, inside its server's poll(). A callback may close, reopen or
  // destroy its socket. Each connection ends with one onClosed, even if it never opened; after a failure its code is
  // 1006, and onError comes first.
  std::function<void()> onOpen;
  std::function<void(std::string_view text)> onText;
  std::function<void(std::string_view bytes)> onBinary;
  std::function<void(const std::string& what)> onError;
  std::function<void(int code, const std::string& reason)> onClosed;

  void open();   // does nothing while it is open or opening
  void close();  // still sends what is queued; receives nothing more
  bool isOpen() const;
  bool isClosed() const;        // true before open(), and from onClosed on
  void send(std::string text);  // dropped unless it is open

  // Pings keep an idle connection alive, and close a dead one. They go on after closing and reopening.
  void startPings(std::chrono::milliseconds interval);
  void stopPings();

  // Handles the events of all client sockets; called once a frame.
  static void pollAll();

  struct Connection;

 private:
  std::string address_;
  std::chrono::milliseconds pingInterval_{0};  // 0: no pings
  std::shared_ptr<Connection> connection_;     // nullptr when closed
  std::shared_ptr<WebSocket*> self_;           // shared with the connection; holds nullptr once this is destroyed
};

}  // namespace engine
