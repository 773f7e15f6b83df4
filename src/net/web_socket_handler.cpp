#include "net/web_socket_handler.h"

#include <unordered_map>

#include "engine/base/log.h"
#include "engine/data/json.h"
#include "net/web_socket_message.h"

namespace {

std::unordered_map<std::string, WebSocketHandler::Delivery>& deliveries() {
  static std::unordered_map<std::string, WebSocketHandler::Delivery> all;
  return all;
}

// Drops a frame with a warning in the log. The warning has none of the frame's texts, which other players may have
// written.
bool drop(const std::string& why) {
  engine::logWarning("a socket frame is dropped: " + why);
  return false;
}

}  // namespace

void WebSocketHandler::receive(const std::string& name, Delivery delivery) { deliveries()[name] = delivery; }

bool WebSocketHandler::handle() const {
  const auto delivery = H ? deliveries().find(*H) : deliveries().end();
  return delivery == deliveries().end() ? drop("it names no message") : delivery->second(*this);
}

bool WebSocketHandler::fill(WebSocketMessage& message, const engine::Type& type, void* fields) const {
  if (C && engine::readJson(*C, type, fields)) return drop(*H + " can't be read");
  try {
    if (!C && E)
      message.Failed(*E);
    else
      message.Succeeded();
  } catch (const UnreadableReply& problem) {
    return drop(*H + ": " + problem.what());
  }
  return true;
}
