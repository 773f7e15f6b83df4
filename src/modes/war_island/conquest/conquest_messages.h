// The room in which a party gathers for the conquest. It lives on the server, which tells every member of each change.
// `c_gold` is what entering costs, `r_gold` what leaving gives back.
#pragma once

#include <optional>
#include <string>

#include "modes/war_island/conquest/conquest_game_data.h"
#include "modes/war_island/conquest/party_room_data.h"
#include "net/web_socket_message.h"

namespace Net::WebSocket {

using PartyRoom = std::optional<PartyRoomData>;

// What the games so far have brought. It comes with the way out of a room, and with every entry into the channel.
struct ConquestStanding {
  int t_q = 0, t_q_w = 0;    // how many, and how many of them were won
  int t_q_r = 0;             // the highest grade that is open
  int q_p_f_e = 0;           // the fellowship
  int t_q_k = 0, t_q_d = 0;  // enemies and heroes that fell
  int t_q_m = 0, t_q_h = 0;  // missions fulfilled, hidden places conquered
  FIELDS(t_q, t_q_w, t_q_r, q_p_f_e, t_q_k, t_q_d, t_q_m, t_q_h)
};

// Settles what a lost connection has left open. Whose conquest still runs comes back to it: then there are `info` and
// `game`.
struct ConquestLogin : SocketMessage<ConquestLogin, Nets::CONQUEST> {
  int r_gold = 0;
  std::optional<ConquestStanding> standing;
  PartyRoom info;
  std::optional<ConquestGameData> game;
  int lost = 0;  // the stage of a battle that has broken off with the line
  FIELDS(r_gold, standing, info, game, lost)

  static void REQ();
  void Succeeded() override;
  void Failed(const std::string& err_msg) override;
};

struct ConquestCreate : SocketMessage<ConquestCreate, Nets::CONQUEST> {
  PartyRoom info;
  int c_gold = 0;
  FIELDS(info, c_gold)

  static void REQ(int rank, bool secret) { Send({{"rank", rank}, {"secret", secret}}); }
  void Succeeded() override;
  void Failed(const std::string& err_msg) override;
};

// Looks for a room. While there is none, the search goes on.
struct ConquestJoin : SocketMessage<ConquestJoin, Nets::CONQUEST> {
  PartyRoom info;
  int c_gold = 0;
  int average_time = 0;  // seconds that others have waited
  FIELDS(info, c_gold, average_time)

  static void REQ(int rank) { Send({{"rank", rank}}); }
  void Succeeded() override;
  void Failed(const std::string& err_msg) override;
};

struct ConquestInvite : SocketMessage<ConquestInvite, Nets::CONQUEST> {
  int rank = 0;
  std::string sender, receiver;
  FIELDS(rank, sender, receiver)

  static void REQ(const std::string& guest) { Send({{"nickname", guest}}); }
  void Succeeded() override;
};

struct ConquestInviteJoin : SocketMessage<ConquestInviteJoin, Nets::CONQUEST> {
  PartyRoom info;
  int c_gold = 0;
  FIELDS(info, c_gold)

  static void REQ(const std::string& host) { Send({{"nickname", host}}); }
  void Succeeded() override;
  void Failed(const std::string& err_msg) override;
};

struct ConquestReady : SocketMessage<ConquestReady, Nets::CONQUEST> {
  std::string nickname;
  bool ready = false;
  FIELDS(nickname, ready)

  static void REQ(bool isReady) { Send({{"ready", isReady}}); }
  void Succeeded() override;
};

// A secret room is entered by invitation alone.
struct ConquestSecret : SocketMessage<ConquestSecret, Nets::CONQUEST> {
  bool secret = false;
  FIELDS(secret)

  static void REQ(bool isSecret) { Send({{"secret", isSecret}}); }
  void Succeeded() override;
};

// Makes another member the master.
struct ConquestMandate : SocketMessage<ConquestMandate, Nets::CONQUEST> {
  std::string nickname;
  FIELDS(nickname)

  static void REQ(const std::string& member) { Send({{"nickname", member}}); }
  void Succeeded() override;
};

// Those who stay learn the room, the one who must go hears `exile`.
struct ConquestExile : SocketMessage<ConquestExile, Nets::CONQUEST> {
  PartyRoom info;
  bool exile = false;
  int r_gold = 0;
  bool is_share = false;  // of a game's reward; else the stake comes back
  std::optional<ConquestStanding> standing;
  FIELDS(info, exile, r_gold, is_share, standing)

  static void REQ(const std::string& member) { Send({{"nickname", member}}); }
  void Succeeded() override;
};

// With the room when it is another member who has left.
struct ConquestExit : SocketMessage<ConquestExit, Nets::CONQUEST> {
  int r_gold = 0;
  bool is_share = false;  // as in ConquestExile
  PartyRoom info;
  std::optional<ConquestStanding> standing;
  FIELDS(r_gold, is_share, info, standing)

  static void REQ() { Send(); }
  void Succeeded() override;
};

// The game, after each of its changes.
struct ConquestGame : SocketMessage<ConquestGame, Nets::CONQUEST> {
  ConquestGameData game;
  FIELDS(game)

  void Succeeded() override;
};

// Takes an action point. The battle begins with the answer.
struct ConquestBattle : SocketMessage<ConquestBattle, Nets::CONQUEST> {
  int stage = 0;
  FIELDS(stage)

  static void REQ(int stageId) { Send({{"stage", stageId}}); }
  void Succeeded() override;
  void Failed(const std::string& err_msg) override;
};

// Tells what the boss of the battle has lost to the player until now. Its news come with the game.
struct ConquestWounds : SocketMessage<ConquestWounds, Nets::CONQUEST> {
  static void REQ(const ConquestGameData::Blows& blows) {
    Send({{"wounds", blows.wounds}, {"worn", blows.worn}, {"torn", blows.torn}});
  }
  void Failed(const std::string&) override {}  // the report tells it all again
};

// Reports the battle, also one that was left. The answer tells what it has brought.
struct ConquestBattleEnd : SocketMessage<ConquestBattleEnd, Nets::CONQUEST> {
  int stage = 0;
  bool won = false;
  int progress = 0;        // that the stage has gained
  int stars = 0;           // that the player has gained
  bool mission = false;    // fulfilled
  bool conquered = false;  // by this battle
  int struck = 0;          // percent of a boss, in all battles there
  int starsThere = 0;      // that these have brought
  int r_point = 0;         // action points that come back: others were quicker, and it counts for nothing
  FIELDS(stage, won, progress, (stars, "contribute"), mission, conquered, struck, (starsThere, "stars"), r_point)

  static void REQ(const std::string& packedLog) { Send({{"battle_log", packedLog}}); }
  // The battle has never begun for the player. Its action point comes back with the game.
  static void TakeBack() { Send({{"battle_log", ""}, {"fights", false}}); }
  void Succeeded() override;
  void Failed(const std::string& err_msg) override;
};

// Marks a stage for the party, which hears of it with the game.
struct ConquestSignal : SocketMessage<ConquestSignal, Nets::CONQUEST> {
  static void REQ(int stage, ConquestGameData::SignalKind kind) { Send({{"stage", stage}, {"kind", int(kind)}}); }
};

// Buys all action points that are missing.
struct ConquestActionPoint : SocketMessage<ConquestActionPoint, Nets::CONQUEST> {
  int c_gold = 0;
  FIELDS(c_gold)

  static void REQ() { Send(); }
  void Succeeded() override;
};

// The end: the king has fallen, or the time is up.
struct ConquestResult : SocketMessage<ConquestResult, Nets::CONQUEST> {
  bool won = false;
  int r_gold = 0, r_mod_id = 0;  // what the player's box holds; no mod: 0
  int reward = 0;                // the number of its picture, from 1
  ConquestGameData game;         // as it ended
  std::optional<ConquestStanding> standing;
  FIELDS(won, r_gold, r_mod_id, reward, game, standing)

  void Succeeded() override;
};

struct ConquestMacroChat : SocketMessage<ConquestMacroChat, Nets::CONQUEST> {
  std::string nickname, msg;
  FIELDS(nickname, msg)

  static void REQ(int macroId) { Send({{"msg", macroId}}); }
  void Succeeded() override;
};

}  // namespace Net::WebSocket
