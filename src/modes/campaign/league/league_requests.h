// Requests for the league, and for the end of friendly battles. The requests that start these battles are in
// start_requests.h.
#pragma once

#include "battle/flow/battle_end.h"
#include "data/player/hero_info.h"
#include "net/server_request.h"
#include "rules/league.h"

// The player's place, win points, number of battles today, and boxes.
struct LeagueStanding {
  int l_rank = 0, l_wp = 0, l_try = 0, l_box = 0;
  FIELDS(l_rank, l_wp, l_try, l_box)
  void store() const;
};

// A list of players, the best first, as parallel arrays.
struct LeagueTable {
  std::vector<int> rank, banner, wp;
  std::vector<std::string> nickname, clanname;
  FIELDS(rank, banner, wp, nickname, clanname)
};

struct LeagueMain : ReadRequest<LeagueMain, LeagueTable, LeagueStanding> {
  static constexpr bool isOfScene = false;
  static constexpr double minInterval = 600;
  std::string r_h;         // ids of the heroes that rest this week; they fight with half their hit points
  std::optional<int> l_o;  // weeks that the player has ended in first place; nullopt: unchanged
  FIELDS_WITH(ServerRequest, r_h, l_o)

  static void Request(const Callback& callback) { Post({}, callback); }
  void Succeed() override;
};

struct LeagueRankList : ReadRequest<LeagueRankList, LeagueTable> {
  static constexpr bool isOfScene = false;
  static constexpr double minInterval = 600;
  static void Request(const Callback& callback, const std::function<void(float elapsed)>& remaind_seconds = {}) {
    Post({}, callback, {}, remaind_seconds);
  }
};

struct LeagueLineup : ReadRequest<LeagueLineup> {
  std::vector<int> hero_id, hero_skin;
  FIELDS_WITH(HttpHandler, hero_id, hero_skin)

  static void Request(const std::string& nickname, const Callback& callback) {
    Post({{"nickname", nickname}}, callback);
  }
};

// Like LeagueLineup, but also returns the heroes' equipment, for gold.
struct LeagueLineupAnalysis : ServerRequest<LeagueLineupAnalysis> {
  static constexpr int C_GOLD = league::analysisPrice;
  std::vector<HeroInfo> hero_info;
  int c_gold = 0;
  FIELDS_WITH(HttpHandler, hero_info, c_gold)

  static void Request(const std::string& nickname, const Callback& callback) {
    Post({{"nickname", nickname}}, callback);
  }
  void Succeed() override;
};

struct LeagueEnd : ServerRequest<LeagueEnd, BattleRewards, LeagueStanding> {
  static constexpr bool isQuiet = true;
  struct LeagueRank {
    std::vector<int> rank, wp;
    std::vector<std::string> nickname;
    FIELDS(rank, wp, nickname)
  };
  int r_item_id = 0;
  int t_l = 0, t_l_w = 0, t_l_k = 0, t_l_d = 0;  // total battles, wins, kills and deaths
  int d_l = 0, d_l_w = 0;                        // today's battles and wins
  LeagueRank rank_list;
  FIELDS_WITH(ServerRequest, r_item_id, t_l, t_l_w, t_l_k, t_l_d, d_l, d_l_w, rank_list)

  static void Request(const Callback& callback) { Post(BattleEnd::report(), callback); }
  void Succeed() override;
  void Failed() override;
};

// Opens one of the player's boxes.
struct LeagueReward : ServerRequest<LeagueReward> {
  int r_gold = 0, r_chip = 0, r_spray_id = 0, r_mod_id = 0, r_item_id = 0;
  int l_box = 0;  // boxes left afterwards
  FIELDS_WITH(HttpHandler, r_gold, r_chip, r_spray_id, r_mod_id, r_item_id, l_box)

  static void Request(int box, const Callback& callback) { Post({{"box", box}}, callback); }
  void Succeed() override;
};

struct FriendlyEnd : ServerRequest<FriendlyEnd> {
  static constexpr bool isQuiet = true;
  std::string w_n;  // nickname of the winner
  FIELDS_WITH(HttpHandler, w_n)

  static void Request(const Callback& callback) { Post(BattleEnd::report(), callback); }
  void Succeed() override;
  void Failed() override;
};
