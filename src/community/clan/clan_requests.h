// Requests for clans: finding, founding, joining and leaving one, the master's decisions, and the weekly rewards.
// Anybody can join a `visible` clan at once; in others the master decides.
#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "net/server_request.h"

// ---- Looking at clans

struct ListedClan {
  std::int64_t seq = 0;
  std::string name, master_nickname;
  std::string msg;  // the clan's greeting
  int user_count = 0;
  bool visible = false;
  bool wait = false;  // the player has applied to join the clan
  FIELDS(seq, name, master_nickname, msg, user_count, visible, wait)
};

struct ClanList : ReadRequest<ClanList> {
  using ClanData = ListedClan;
  std::optional<ClanData> my_clan;
  std::vector<ClanData> list;
  FIELDS_WITH(HttpHandler, my_clan, list)

  // `num`: seq of the last clan on the previous page; 0 for the first page.
  static void Request(std::int64_t num, const Callback& callback) { Post({{"num", num}}, callback); }
};

struct OwnClan {
  std::int64_t seq = 0;
  std::string name, master_nickname;
  int user_count = 0;
  bool u_a_c = false;  // the player has attended today
  int a_c = 0;         // attendances of all members this week
  bool a_c_r = false;  // the player has claimed this week's reward for attendance
  int mission_id = 0, mission_count = 0;
  bool m_r = false;  // the player has claimed this week's reward for the mission
  bool visible = false;
  FIELDS(seq, name, master_nickname, user_count, u_a_c, a_c, a_c_r, mission_id, mission_count, m_r, visible)
};

// Gets the player's own clan.
struct ClanInfo : ReadRequest<ClanInfo> {
  using ClanInfoData = OwnClan;
  // A member, with the line-up for friendly battles.
  struct ClanUserName {
    std::string nickname;
    int l_formation = 0;
    std::string l_chain_attack;
    std::vector<int> l_friendly, s_friendly;  // heroes and their skins
    FIELDS(nickname, l_formation, l_chain_attack, l_friendly, s_friendly)
  };
  std::vector<ClanUserName> user_list;
  std::optional<ClanInfoData> my_clan;
  FIELDS_WITH(HttpHandler, user_list, my_clan)

  static void Request(const Callback& callback) { Post({}, callback); }
};

struct IntroducedClan {
  int seq = 0;
  std::string master_nickname, name;
  int user_count = 0;
  bool visible = false;
  FIELDS(seq, master_nickname, name, user_count, visible)
};

// Gets any clan by its name.
struct ClanIntroduce : ReadRequest<ClanIntroduce> {
  using ClanInfo = IntroducedClan;
  struct HeroInfo {
    int id = 0, rank = 0, tech = 0;
    FIELDS(id, rank, tech)
  };
  struct MemberData {
    std::string nickname;
    int exp = 0;
    std::string join_date, last_login;
    std::vector<int> l_world, l_league, l_defence, l_summon, l_conquest, l_competition;  // heroes
    std::vector<int> s_world, s_league, s_defence, s_summon, s_conquest, s_competition;  // their skins
    HeroInfo hero_info;                                                                  // the player's best hero
    FIELDS(nickname, exp, join_date, last_login, l_world, l_league, l_defence, l_summon, l_conquest, l_competition,
           s_world, s_league, s_defence, s_summon, s_conquest, s_competition, hero_info)
  };
  std::vector<MemberData> wait_user_list, user_list;
  std::optional<ClanInfo> clan;
  FIELDS_WITH(HttpHandler, wait_user_list, user_list, clan)

  static void Request(const std::string& name, const Callback& callback) { Post({{"name", name}}, callback); }
  void Succeed() override;  // updates the number of applicants if the player is the master
};

// ---- Joining and leaving

struct ClanCreate : ServerRequest<ClanCreate> {
  std::string name;
  bool visible = false;
  std::string create_date;
  FIELDS_WITH(HttpHandler, name, visible, create_date)

  static void Request(const std::string& clanName, bool isOpen, const Callback& callback) {
    Post({{"name", clanName}, {"visible", isOpen ? "True" : "False"}}, callback);
  }
  void Succeed() override;  // takes the price; the player becomes the master
};

struct ClanJoin : ServerRequest<ClanJoin> {
  std::string name;
  bool visible = false;
  std::string join_time;
  FIELDS_WITH(HttpHandler, name, visible, join_time)

  static void Request(std::int64_t seq, const Callback& callback) { Post({{"seq", seq}}, callback); }
};

struct ClanJoinCancel : ServerRequest<ClanJoinCancel> {
  std::string join_cancel_time;
  FIELDS_WITH(HttpHandler, join_cancel_time)

  static void Request(const Callback& callback) { Post({}, callback); }
};

struct ClanSecession : ServerRequest<ClanSecession> {
  static void Request(const Callback& callback) { Post({}, callback); }
};

// ---- Only for the master

struct ClanAccept : ServerRequest<ClanAccept> {
  std::string nickname, accept_time;
  FIELDS_WITH(HttpHandler, nickname, accept_time)

  static void Request(const std::string& player, const Callback& callback) { Post({{"nickname", player}}, callback); }
};

struct ClanReject : ServerRequest<ClanReject> {
  std::string nickname, reject_time;
  FIELDS_WITH(HttpHandler, nickname, reject_time)

  static void Request(const std::string& player, const Callback& callback) { Post({{"nickname", player}}, callback); }
};

struct ClanExile : ServerRequest<ClanExile> {
  std::string deconstruction_time;
  FIELDS_WITH(HttpHandler, deconstruction_time)

  static void Request(const std::string& member, const Callback& callback) { Post({{"nickname", member}}, callback); }
};

// Makes another member the master.
struct ClanMandate : ServerRequest<ClanMandate> {
  std::string nickname, accept_time;
  FIELDS_WITH(HttpHandler, nickname, accept_time)

  static void Request(const std::string& member, const Callback& callback) { Post({{"nickname", member}}, callback); }
};

struct ClanDeconstruction : ServerRequest<ClanDeconstruction> {
  std::string deconstruction_time;
  FIELDS_WITH(HttpHandler, deconstruction_time)

  static void Request(const Callback& callback) { Post({}, callback); }
};

struct ClanChangeMsg : ServerRequest<ClanChangeMsg> {
  std::string msg;
  FIELDS_WITH(HttpHandler, msg)

  static void Request(const std::string& greeting, const Callback& callback) { Post({{"msg", greeting}}, callback); }
};

struct ClanChangeType : ServerRequest<ClanChangeType> {
  bool visible = false;
  FIELDS_WITH(HttpHandler, visible)

  static void Request(bool isOpen, const Callback& callback) {
    Post({{"visible", isOpen ? "true" : "false"}}, callback);
  }
};

// ---- Attendance and mission

struct ClanAttendance : ServerRequest<ClanAttendance> {
  static void Request(const Callback& callback) { Post({}, callback); }
};

struct ClanAttendanceReward : ServerRequest<ClanAttendanceReward> {
  int r_gold = 0;
  FIELDS_WITH(HttpHandler, r_gold)

  static void Request(const Callback& callback) { Post({}, callback); }
  void Succeed() override;  // credits the reward
};

struct ClanMissionReward : ServerRequest<ClanMissionReward> {
  int r_ball_super = 0;
  FIELDS_WITH(HttpHandler, r_ball_super)

  static void Request(int mission, const Callback& callback);
  void Succeed() override;  // credits the reward

 private:
  int rewarded = 0;
};
