// The three connections that stay open. Each is made at its first use, with the address that the login has brought, and
// opened by the one who needs it. A stranger's server has all of them itself: elsewhere it could reach into the
// player's own network.
#pragma once

class WebSocketAgent;

class Nets {
 public:
  static WebSocketAgent& GAME_CHATTING();
  static WebSocketAgent& CLAN_CHATTING();
  static WebSocketAgent& CONQUEST();

  // These make none.
  static bool IsOpenGameChatting();
  static bool IsOpenClanChatting();

  // Close and forget: the next use makes a new one.
  static void ResetGameChatting();
  static void ResetClanChatting();
  static void ResetConquest();
  static void Reset();
};
