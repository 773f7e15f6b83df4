// The messages of the socket channels are one family. A class says what it sends in REQ, and its fields are what comes
// back under its name: to the sender, and to all players whom it concerns. The sender's client shows it only then.
//
//   struct ConquestReady : SocketMessage<ConquestReady, Nets::CONQUEST> {
//     std::string nickname;
//     bool ready = false;
//     FIELDS(nickname, ready)
//
//     static void REQ(bool isReady) { Send({{"ready", isReady}}); }
//     void Succeeded() override;
//   };
//
// What a server may send is listed beside its handlers (ReceivedMessages).
#pragma once

#include <string>

#include "net/http_agent.h"
#include "net/nets.h"
#include "net/web_socket_agent.h"
#include "net/web_socket_handler.h"

struct WebSocketMessage {
  FIELDS()

  virtual ~WebSocketMessage() = default;
  // Throws UnreadableReply, before it has changed anything, when what came makes no sense.
  virtual void Succeeded() {}
  virtual void Failed(const std::string& err_msg);  // a box with the words for the code; a lost session is looked into
};

template <class Self, WebSocketAgent& (*channel)()>
struct SocketMessage : WebSocketMessage {
  static const std::string& Name() {
    static const std::string name = HttpAgent::NAME<Self>();
    return name;
  }

 protected:
  static void Send(WebSocketAgent::Body body = {}) { channel().Send(Name(), body); }
};
