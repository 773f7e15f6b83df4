// Messages about the conquest: the room in which a party gathers, and the game. The server sends each change to all
// members. `c_gold` is gold that the player pays, `r_gold` gold that he gets.
#pragma once

#include <optional>
#include <string>

#include "modes/war_island/conquest/conquest_game_data.h"
#include "modes/war_island/conquest/party_room_data.h"
#include "net/web_socket_message.h"

namespace Net::WebSocket {

using PartyRoom = std::optional<PartyRoomData>;

// The player's totals of all conquests. Sent when he leaves a room, at the end of a game, and at every login to the
// channel.
struct ConquestStanding {
  int t_q = 0, t_q_w = 0;    // conquests played, and won
  int t_q_r = 0;             // the highest open grade
  int q_p_f_e = 0;           // fellowship experience
  int t_q_k = 0, t_q_d = 0;  // enemies killed, heroes lost
  FIELDS(t_q, t_q_w, t_q_r, q_p_f_e, t_q_k, t_q_d)
};

// Logs in to the channel. `info` is set if the player is still in a room, `game` if its game is running. Otherwise
// `r_gold` is the refunded entry fee of a room that was lost with the connection, and `exile` says whether the player
// was banished from his last room.
struct ConquestLogin : SocketMessage<ConquestLogin, Nets::CONQUEST> {
  int r_gold = 0;
  // Gold that this channel's messages have brought the player since the game's last login, minus what they have taken.
  // The client counts it, too: the difference is what messages have moved that were lost with a connection.
  int balance = 0;
  std::optional<ConquestStanding> standing;
  PartyRoom info;
  std::optional<ConquestGameData> game;
  bool exile = false;
  FIELDS(r_gold, balance, standing, info, game, exile)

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

// Looks for a room. While the answer has no `info`, none was found, and the client asks again. The server also sends
// this message to the members of a room when it changes.
struct ConquestJoin : SocketMessage<ConquestJoin, Nets::CONQUEST> {
  PartyRoom info;
  int c_gold = 0;
  int average_time = 0;  // seconds that players usually wait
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

// Makes the room secret or public. A secret room can be entered only by invitation.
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

// Removes a member. The remaining members get `info`, the removed one gets `exile`.
struct ConquestExile : SocketMessage<ConquestExile, Nets::CONQUEST> {
  PartyRoom info;
  bool exile = false;
  int r_gold = 0;
  bool is_share = false;  // whether r_gold is a share of the game's reward; otherwise it is the refunded entry fee
  std::optional<ConquestStanding> standing;
  FIELDS(info, exile, r_gold, is_share, standing)

  static void REQ(const std::string& member) { Send({{"nickname", member}}); }
  void Succeeded() override;
};

// Leaves the room. `info` is set if another member has left.
struct ConquestExit : SocketMessage<ConquestExit, Nets::CONQUEST> {
  int r_gold = 0;
  bool is_share = false;  // as in ConquestExile
  PartyRoom info;
  std::optional<ConquestStanding> standing;
  FIELDS(r_gold, is_share, info, standing)

  static void REQ() { Send(); }
  void Succeeded() override;
};

// The state of the game, sent after each change.
struct ConquestGame : SocketMessage<ConquestGame, Nets::CONQUEST> {
  ConquestGameData game;
  FIELDS(game)

  void Succeeded() override;
};

// Asks for a battle, which costs an action point. The battle starts with the answer.
struct ConquestBattle : SocketMessage<ConquestBattle, Nets::CONQUEST> {
  int stage = 0;
  FIELDS(stage)

  static void REQ(int stageId) { Send({{"stage", stageId}}); }
  void Succeeded() override;
  void Failed(const std::string& err_msg) override;
};

// Reports the damage that the player has done to the battle's boss until now. It only counts without the battle's
// report, if the battle breaks off.
struct ConquestDamage : SocketMessage<ConquestDamage, Nets::CONQUEST> {
  // `damage` to the boss itself, then to its parts: "1500,300,0,0". What the boss itself loses when a part falls isn't
  // included.
  static void REQ(const std::string& damage) { Send({{"damage", damage}}); }
  void Failed(const std::string&) override {}  // ignored: the battle's report contains the damage, too
};

// Reports a battle, also one that the player has left early. The answer contains what it has gained.
struct ConquestBattleEnd : SocketMessage<ConquestBattleEnd, Nets::CONQUEST> {
  ConquestGameData::Gain gain;
  FIELDS(gain)

  // `damage` as in ConquestDamage.
  static void REQ(const std::string& packedLog, const std::string& damage) {
    Send({{"battle_log", packedLog}, {"damage", damage}});
  }
  // Cancels a battle that was granted but never started. The next ConquestGame contains the refunded action point.
  static void TakeBack() { Send({{"battle_log", ""}, {"fights", false}}); }
  void Succeeded() override;
  void Failed(const std::string& err_msg) override;
};

// Marks a stage for the party. The other members see the signal with the next ConquestGame.
struct ConquestSignal : SocketMessage<ConquestSignal, Nets::CONQUEST> {
  static void REQ(int stage, ConquestGameData::SignalKind kind) { Send({{"stage", stage}, {"kind", int(kind)}}); }
  void Failed(const std::string& err_msg) override;
};

// Buys all action points that are missing.
struct ConquestActionPoint : SocketMessage<ConquestActionPoint, Nets::CONQUEST> {
  int c_gold = 0;
  FIELDS(c_gold)

  static void REQ() { Send(); }
  void Succeeded() override;
};

// The result of the game, sent when the king has fallen or the time is up, and the last battles are over.
struct ConquestResult : SocketMessage<ConquestResult, Nets::CONQUEST> {
  bool won = false;
  int r_gold = 0, r_mod_id = 0;  // content of the player's box; r_mod_id 0: no mod
  int reward = 0;                // number of the box's picture, from 1
  ConquestGameData game;         // final state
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
