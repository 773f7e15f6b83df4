// What is said in the world chat and in the clan's. Times are Unix seconds.
#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "net/web_socket_message.h"
#include "rules/chat.h"

namespace Net::WebSocket {

// The world chat.

// Enters it. The answer holds the recent lines: all of them, those of players, those of the game.
struct NormalConnect : SocketMessage<NormalConnect, Nets::GAME_CHATTING> {
  struct RecentData {
    std::string nickname;
    chat::Kind kind = chat::Normal;
    std::string msg;   // of a player
    std::string data;  // of the game, in Base64
    std::int64_t time = 0;
    FIELDS(nickname, kind, msg, data, time)
  };
  std::vector<RecentData> t_h, n_h, s_h;
  FIELDS(t_h, n_h, s_h)

  static void REQ();
  void Succeeded() override;
};

struct NormalChat : SocketMessage<NormalChat, Nets::GAME_CHATTING> {
  std::string nickname, msg;
  std::int64_t time = 0;
  FIELDS(nickname, msg, time)

  static void REQ(const std::string& text) { Send({{"msg", text}}); }
  void Succeeded() override;
};

// Complains of somebody's line.
struct NormalChatReport : SocketMessage<NormalChatReport, Nets::GAME_CHATTING> {
  std::string nickname, msg;
  std::int64_t time = 0;
  FIELDS(nickname, msg, time)

  static void REQ(const std::string& writer, std::int64_t when) {
    Send({{"nickname", writer}, {"time", std::to_string(when)}});
  }
  void Succeeded() override;
};

// The game announces a player's luck or work.
struct SystemChat : SocketMessage<SystemChat, Nets::GAME_CHATTING> {
  chat::Kind kind = chat::Normal;
  std::string nickname;
  std::string data;  // in Base64
  std::int64_t time = 0;
  FIELDS(kind, nickname, data, time)

  static void REQ(chat::Kind what, const std::string& chatData);
  void Succeeded() override;
};

// The clan's chat.

// Enters it. With a nickname it tells that another member has.
struct Connect : SocketMessage<Connect, Nets::CLAN_CHATTING> {
  struct OldChatData {
    static constexpr int text = 0, phrase = 1, looting = 2;  // any other kind is a looting, too
    int kind = text;
    std::string nickname;
    std::string msg;  // the text, or the phrase's id
    int place = 0, mod_id = 0, item_id = 0;
    std::string data;
    FIELDS(kind, nickname, msg, place, mod_id, item_id, data)
  };
  int c_w = 0;                     // how many wait to be let into the clan
  std::vector<OldChatData> c_h;    // what was said
  std::vector<std::string> c_m_l;  // who is there
  std::string nickname;
  FIELDS(c_w, c_h, c_m_l, nickname)

  static void REQ();
  void Succeeded() override;
};

// A line that is refused shows that the player is no member any more, unless it is the line itself, the session or the
// server's disk that is at fault.
void FailClanLine(const std::string& err_msg);

struct ClanChat : SocketMessage<ClanChat, Nets::CLAN_CHATTING> {
  std::string nickname, msg;
  FIELDS(nickname, msg)

  static void REQ(const std::string& text) { Send({{"msg", text}}); }
  void Succeeded() override;
  void Failed(const std::string& err_msg) override { FailClanLine(err_msg); }
};

struct ClanMacroChat : SocketMessage<ClanMacroChat, Nets::CLAN_CHATTING> {
  std::string nickname, msg;
  FIELDS(nickname, msg)

  static void REQ(int macroId) { Send({{"msg", macroId}}); }
  void Succeeded() override;
  void Failed(const std::string& err_msg) override { FailClanLine(err_msg); }
};

// A member has found something rare.
struct ClanEventChat : SocketMessage<ClanEventChat, Nets::CLAN_CHATTING> {
  std::string nickname;
  int place = 0, mod_id = 0, item_id = 0;
  std::string data;
  FIELDS(nickname, place, mod_id, item_id, data)

  static void REQ(int where, int mod, int item, const std::string& dataStr) {
    Send({{"place", where}, {"mod_id", mod}, {"item_id", item}, {"data", dataStr}});
  }
  void Succeeded() override;
  void Failed(const std::string& err_msg) override { FailClanLine(err_msg); }
};

// From the server alone.
struct ExitMember : SocketMessage<ExitMember, Nets::CLAN_CHATTING> {
  std::string nickname;
  FIELDS(nickname)

  void Succeeded() override;
};

}  // namespace Net::WebSocket
