// Base class of the messages on the web sockets. REQ sends a message to the server. The fields are those of the
// server's message of the same name, which goes to the sender and to all other players concerned. The sender's client,
// too, shows the change only when it gets that message.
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
  // Throws UnreadableReply, before it has changed anything, if the fields can't be used.
  virtual void Succeeded() {}
  virtual void Failed(const std::string& err_msg);  // shows the error's text; a lost session is checked by a request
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
