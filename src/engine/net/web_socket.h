// A web socket: the client's end of a "ws://" address, or a connection that HttpServer accepted.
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

  // Events come inside pollAll() (an accepted socket's inside its server's), in the order in which things happened.
  // A callback may close, reopen or destroy its socket. Whatever was opened ends with one onClosed; after a failure,
  // which onError tells first, its code is 1006.
  std::function<void()> onOpen;
  std::function<void(std::string_view text)> onText;
  std::function<void(std::string_view bytes)> onBinary;
  std::function<void(const std::string& what)> onError;
  std::function<void(int code, const std::string& reason)> onClosed;

  void open();   // does nothing while it is open or opening
  void close();  // what was sent before still goes out; nothing more is received
  bool isOpen() const;
  bool isClosed() const;                      // neither open nor opening, and onClosed has been called
  void send(std::string text);                // dropped unless it is open
  void setLongestMessage(std::size_t bytes);  // a longer one closes it

  // Pings keep an idle connection alive, and find out that it is dead. They outlast closing and reopening.
  void startPings(std::chrono::milliseconds interval);
  void stopPings();

  // Carries on every client socket; called once a frame.
  static void pollAll();

  struct Connection;

 private:
  std::string address_;
  std::chrono::milliseconds pingInterval_{0};  // 0: no pings
  std::shared_ptr<Connection> connection_;     // none when closed
  std::shared_ptr<WebSocket*> self_;           // for events on their way; holds null once the socket is destroyed
};

}  // namespace engine
