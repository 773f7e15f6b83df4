#pragma once

#include <string>

#include "net/web_socket_message.h"

namespace Net::WebSocket {

// One command of a battle that others may watch.
struct BattleLog : SocketMessage<BattleLog, Nets::GAME_CHATTING> {
  std::string battle_log;
  FIELDS(battle_log)

  static void REQ(const std::string& line) { Send({{"battle_log", line}}); }
  void Succeeded() override;
  void Failed(const std::string&) override {}
};

}  // namespace Net::WebSocket
