// Messages of the world chat and the clan's chat. Times are Unix seconds.
#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "net/web_socket_message.h"
#include "rules/chat.h"

namespace Net::WebSocket {

// ---- World chat

// Enters the chat. The answer contains the recent lines: t_h all of them, n_h only the players', s_h only
// announcements.
struct NormalConnect : SocketMessage<NormalConnect, Nets::GAME_CHATTING> {
  struct RecentData {
    std::string nickname;
    chat::Kind kind = chat::Normal;
    std::string msg;   // a player's text
    std::string data;  // an announcement's data, in Base64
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

// Reports another player's line.
struct NormalChatReport : SocketMessage<NormalChatReport, Nets::GAME_CHATTING> {
  std::string nickname, msg;
  std::int64_t time = 0;
  FIELDS(nickname, msg, time)

  static void REQ(const std::string& writer, std::int64_t when) {
    Send({{"nickname", writer}, {"time", std::to_string(when)}});
  }
  void Succeeded() override;
};

// Announces a player's success: a rare find, an upgraded hero, a weekly reward or a new review.
struct SystemChat : SocketMessage<SystemChat, Nets::GAME_CHATTING> {
  chat::Kind kind = chat::Normal;
  std::string nickname;
  std::string data;  // in Base64
  std::int64_t time = 0;
  FIELDS(kind, nickname, data, time)

  static void REQ(chat::Kind what, const std::string& chatData);
  void Succeeded() override;
};

// ---- Clan chat

// Enters the chat. A received message has only `nickname` set if a member has entered, and otherwise the other fields.
struct Connect : SocketMessage<Connect, Nets::CLAN_CHATTING> {
  struct OldChatData {
    static constexpr int text = 0, phrase = 1, looting = 2;  // other values count as looting
    int kind = text;
    std::string nickname;
    std::string msg;  // the text, or the phrase's id
    int place = 0, mod_id = 0, item_id = 0;
    std::string data;
    FIELDS(kind, nickname, msg, place, mod_id, item_id, data)
  };
  int c_w = 0;                     // number of applications to join the clan
  std::vector<OldChatData> c_h;    // the recent lines
  std::vector<std::string> c_m_l;  // members who are online
  std::string nickname;
  FIELDS(c_w, c_h, c_m_l, nickname)

  static void REQ();
  void Succeeded() override;
};

// Handles a refused line. The player is no longer a member then, unless the reason is the line itself, the session or
// the server's disk.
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

// Announces a member's rare find.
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

// Sent by the server when a member goes offline or has left the clan.
struct ExitMember : SocketMessage<ExitMember, Nets::CLAN_CHATTING> {
  std::string nickname;
  FIELDS(nickname)

  void Succeeded() override;
};

}  // namespace Net::WebSocket
