#include "net/web_socket_agent.h"

#include "engine/base/log.h"
#include "engine/data/json.h"
#include "net/web_socket_handler.h"

using namespace engine;

namespace {

constexpr std::chrono::milliseconds pingInterval(60'000);

}  // namespace

WebSocketAgent::WebSocketAgent(const std::string& servAddr) : socket(servAddr) {
  socket.onText = OnMessageReceived;
  StartPingThread();
}

void WebSocketAgent::StartPingThread() { socket.startPings(pingInterval); }

void WebSocketAgent::Send(std::string_view header) { socket.send(R"({"H":)" + toJson(std::string(header)) + '}'); }

std::string WebSocketAgent::Frame(std::string_view header, Body body) {
  std::string fields;
  for (const auto& [name, value] : body) {
    if (!fields.empty()) fields += ',';
    fields += toJson(std::string(name)) + ':' + std::visit([](const auto& said) { return toJson(said); }, value);
  }
  return R"({"C":{)" + fields + R"(},"H":)" + toJson(std::string(header)) + '}';
}

void WebSocketAgent::OnMessageReceived(std::string_view text) {
  WebSocketHandler frame;
  if (fromJson(text, frame)) return logWarning("a socket frame is dropped: it can't be read");
  frame.handle();
}
