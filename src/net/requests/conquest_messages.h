// The room in which a party gathers for the conquest. It lives on the server, which tells every member of each change.
// `c_gold` is what entering costs, `r_gold` what leaving gives back.
#pragma once

#include <optional>
#include <string>

#include "net/requests/party_room_data.h"
#include "net/transport/web_socket_message.h"

namespace Net::WebSocket {

using PartyRoom = std::optional<PartyRoomData>;

// What the games so far have brought. It comes with the way out of a room, and with every entry into the channel.
struct ConquestStanding {
  int t_q = 0, t_q_w = 0;  // how many, and how many of them were won
  int t_q_r = 0;           // the highest grade that is open
  int q_p_f_e = 0;         // the fellowship
  FIELDS(t_q, t_q_w, t_q_r, q_p_f_e)
};

// Settles what a lost connection has left open.
struct ConquestLogin : SocketMessage<ConquestLogin, Nets::CONQUEST> {
  int r_gold = 0;
  std::optional<ConquestStanding> standing;
  FIELDS(r_gold, standing)

  static void REQ();
  void Succeeded() override;
};

struct ConquestCreate : SocketMessage<ConquestCreate, Nets::CONQUEST> {
  PartyRoom info;
  int c_gold = 0;
  FIELDS(info, c_gold)

  static void REQ(int rank, bool secret) { Send({{"rank", rank}, {"secret", secret}}); }
  void Succeeded() override;
};

// Looks for a room. While there is none, the search goes on.
struct ConquestJoin : SocketMessage<ConquestJoin, Nets::CONQUEST> {
  PartyRoom info;
  int c_gold = 0;
  int average_time = 0;  // seconds that others have waited
  FIELDS(info, c_gold, average_time)

  static void REQ(int rank) { Send({{"rank", rank}}); }
  void Succeeded() override;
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
  std::optional<ConquestStanding> standing;
  FIELDS(info, exile, r_gold, standing)

  static void REQ(const std::string& member) { Send({{"nickname", member}}); }
  void Succeeded() override;
};

// With the room when it is another member who has left.
struct ConquestExit : SocketMessage<ConquestExit, Nets::CONQUEST> {
  int r_gold = 0;
  PartyRoom info;
  std::optional<ConquestStanding> standing;
  FIELDS(r_gold, info, standing)

  static void REQ() { Send(); }
  void Succeeded() override;
};

struct ConquestMacroChat : SocketMessage<ConquestMacroChat, Nets::CONQUEST> {
  std::string nickname, msg;
  FIELDS(nickname, msg)

  static void REQ(int macroId) { Send({{"msg", macroId}}); }
  void Succeeded() override;
};

}  // namespace Net::WebSocket
