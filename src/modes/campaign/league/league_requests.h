// The league and the friendly battle; both begin in start_requests.h.
#pragma once

#include "battle/flow/battle_end.h"
#include "data/player/hero_info.h"
#include "net/server_request.h"
#include "rules/league.h"

// The player's place, win points, tries and boxes.
struct LeagueStanding {
  int l_rank = 0, l_wp = 0, l_try = 0, l_box = 0;
  FIELDS(l_rank, l_wp, l_try, l_box)
  void store() const;
};

// Players, the best first.
struct LeagueTable {
  std::vector<int> rank, banner, wp;
  std::vector<std::string> nickname, clanname;
  FIELDS(rank, banner, wp, nickname, clanname)
};

struct LeagueMain : Question<LeagueMain, LeagueTable, LeagueStanding> {
  static constexpr bool isOfScene = false;
  static constexpr double holdsFor = 600;
  std::string r_h;         // the heroes who rest
  std::optional<int> l_o;  // weeks that the player has ended in the first place, for one may just have been settled
  FIELDS_WITH(ServerRequest, r_h, l_o)

  static void Request(const Callback& callback) { Post({}, callback); }
  void Succeed() override;
};

struct LeagueRankList : Question<LeagueRankList, LeagueTable> {
  static constexpr bool isOfScene = false;
  static constexpr double holdsFor = 600;
  static void Request(const Callback& callback, const std::function<void(float elapsed)>& remaind_seconds = {}) {
    Post({}, callback, {}, remaind_seconds);
  }
};

struct LeagueLineup : Question<LeagueLineup> {
  std::vector<int> hero_id, hero_skin;
  FIELDS_WITH(HttpHandler, hero_id, hero_skin)

  static void Request(const std::string& nickname, const Callback& callback) {
    Post({{"nickname", nickname}}, callback);
  }
};

// The same with all that the heroes carry, for gold.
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
  int t_l = 0, t_l_w = 0, t_l_k = 0, t_l_d = 0;  // battles, wins, kills and deaths so far
  int d_l = 0, d_l_w = 0;                        // today's battles and wins
  LeagueRank rank_list;
  FIELDS_WITH(ServerRequest, r_item_id, t_l, t_l_w, t_l_k, t_l_d, d_l, d_l_w, rank_list)

  static void Request(const Callback& callback) { Post(BattleEnd::report(), callback); }
  void Succeed() override;
  void Failed() override;
};

// Opens one box.
struct LeagueReward : ServerRequest<LeagueReward> {
  int r_gold = 0, r_chip = 0, r_spray_id = 0, r_mod_id = 0, r_item_id = 0;
  int l_box = 0;  // those that are left
  FIELDS_WITH(HttpHandler, r_gold, r_chip, r_spray_id, r_mod_id, r_item_id, l_box)

  static void Request(int box, const Callback& callback) { Post({{"box", box}}, callback); }
  void Succeed() override;
};

struct FriendlyEnd : ServerRequest<FriendlyEnd> {
  static constexpr bool isQuiet = true;
  std::string w_n;  // the winner
  FIELDS_WITH(HttpHandler, w_n)
  bool isReceipt() const override { return true; }

  static void Request(const Callback& callback) { Post(BattleEnd::report(), callback); }
  void Succeed() override;
  void Failed() override;
};
