// A frame that the game server sends on a web socket.
#pragma once

#include <optional>
#include <string>

#include "engine/base/fields.h"

struct WebSocketMessage;

struct WebSocketHandler {
  std::optional<std::string> H;  // the message's name
  std::optional<std::string> C;  // its fields as JSON text; missing after an error
  std::optional<std::string> E;  // the error's code
  FIELDS(H, C, E)

  // Passes the frame to its message. Returns false, with a warning in the log, if it names no message or its fields
  // can't be read.
  bool handle() const;

  using Delivery = bool (*)(const WebSocketHandler& frame);
  static void receive(const std::string& name, Delivery delivery);
  bool fill(WebSocketMessage& message, const engine::Type& type, void* fields) const;
};

// The messages that a server may send. They are registered beside their handlers, for example:
//   const ReceivedMessages<NormalChat, SystemChat> received;
template <class... Messages>
struct ReceivedMessages {
  ReceivedMessages() { (WebSocketHandler::receive(Messages::Name(), deliver<Messages>), ...); }

 private:
  template <class Message>
  static bool deliver(const WebSocketHandler& frame) {
    Message message;
    return frame.fill(message, engine::typeOf<Message>(), &message);
  }
};
