// The client's three web sockets. Each is created at its first use, with the address from the login's reply; its users
// open it. A friend's server must serve all three itself, so that it can't lead the client into the player's own
// network.
#pragma once

#include <functional>

#include "engine/scene/sequence.h"

class WebSocketAgent;

class Nets {
 public:
  static WebSocketAgent& GAME_CHATTING();
  static WebSocketAgent& CLAN_CHATTING();
  static WebSocketAgent& CONQUEST();

  // These don't create a connection.
  static bool IsOpenGameChatting();
  static bool IsOpenClanChatting();

  // Calls `connect` some seconds after a connection was lost, and then at growing intervals until `isOpen`.
  static engine::Sequence keepOpen(bool (*isOpen)(), std::function<void()> connect);

  // Close the connection and delete it: the next use creates a new one.
  static void ResetGameChatting();
  static void ResetClanChatting();
  static void ResetConquest();
  static void Reset();
};
