// Connection of a second player to the chat server, without a client.
#pragma once

#include <string>

#include "net/web_socket_agent.h"

struct BareSocket {
  explicit BareSocket(const std::string& address) : socket("ws://" + address) {
    socket.onText = [this](std::string_view frame) { heard += frame; };
    socket.open();
  }
  void say(std::string_view header, WebSocketAgent::Body body) { socket.send(WebSocketAgent::Frame(header, body)); }

  engine::WebSocket socket;
  std::string heard;
};
