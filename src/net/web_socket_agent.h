// A web socket to a game server. Each received frame goes to the message class that it names. Nothing reports that the
// connection was closed or failed: users check IsOpen, and reconnect.
#pragma once

#include <initializer_list>
#include <string>
#include <string_view>
#include <utility>
#include <variant>

#include "engine/net/web_socket.h"

class WebSocketAgent {
 public:
  // The fields of a message, in order: {{"rank", 2}, {"secret", true}}.
  using Body = std::initializer_list<std::pair<std::string_view, std::variant<bool, int, std::string>>>;

  explicit WebSocketAgent(const std::string& servAddr);  // with "ws://" or "wss://"; not yet connected

  void Open() { socket.open(); }
  void Close() { socket.close(); }
  bool IsOpen() const { return socket.isOpen(); }
  bool IsClosed() const { return socket.isClosed(); }  // neither open nor opening
  void StartPingThread();
  void EndPingThread() { socket.stopPings(); }

  // Sends a message; it is lost unless the connection is open.
  void Send(std::string_view header, Body body) { socket.send(Frame(header, body)); }
  void Send(std::string_view header);  // a message without fields
  static std::string Frame(std::string_view header, Body body);

  // Passes a frame to its message. A frame that can't be used is dropped, with a warning in the log.
  static void OnMessageReceived(std::string_view text);

 private:
  engine::WebSocket socket;
};
