// The messages of the socket channels are one family. A class says what it sends in REQ, and its fields are what comes
// back under its name: to the sender, and to all whom it concerns. Nobody shows what they sent before it has come back.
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
// A new one joins the list in web_socket_handler.cpp.
#pragma once

#include <string>

#include "net/transport/http_agent.h"
#include "net/transport/nets.h"
#include "net/transport/web_socket_agent.h"

struct WebSocketMessage {
  FIELDS()

  virtual ~WebSocketMessage() = default;
  // Throws UnreadableReply, before it has changed anything, when what came makes no sense.
  virtual void Succeeded() {}
  virtual void Failed(const std::string& err_msg);  // a box with the words for the code; a lost session is looked into

 protected:
  // The id of a quick phrase, which comes back as a text.
  static int phraseOf(const std::string& msg);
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
