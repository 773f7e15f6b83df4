// Requests for raids, the defence and the fellowships that they raise. Battles start in start_requests.h.
#pragma once

#include "battle/flow/battle_end.h"
#include "net/server_request.h"

// Summons a boss at a grade from 1 to 6; 0 gives the boss up.
struct SummonInit : ServerRequest<SummonInit> {
  int summon_id = 0, summon_try = 0, summon_rank = 0;
  std::string summon_hp;  // hit points of the core and the parts, comma-separated
  FIELDS_WITH(HttpHandler, summon_id, summon_try, summon_rank, summon_hp)

  static void Request(int rank, const Callback& callback) { Post({{"summon_rank", rank}}, callback); }
  void Succeed() override;
};

struct SummonMain : ReadRequest<SummonMain> {
  std::vector<TopRanking> c_s_r;
  FIELDS_WITH(HttpHandler, c_s_r)

  static void Request(const Callback& callback) { Post({}, callback); }
};

struct SummonEnd : ServerRequest<SummonEnd, BattleRewards, SupplyBoxes> {
  static constexpr bool isQuiet = true;
  int loot_gold = 0;
  int t_s = 0, t_s_w = 0, t_s_k = 0, t_s_d = 0;  // total battles, wins, kills and deaths
  int d_s = 0, d_s_w = 0;                        // today's battles and wins
  int s_id = 0, s_try = 0, s_rank = 0;           // the boss, as in SummonInit
  std::string s_hp;
  int s_f_e = 0;  // experience of the fellowship
  int t_s_r = 0;  // the highest grade at which the player has beaten this boss
  int w = 0;      // wins against this boss at this grade, for the leaderboard
  FIELDS_WITH(ServerRequest, loot_gold, t_s, t_s_w, t_s_k, t_s_d, d_s, d_s_w, s_id, s_try, s_rank, s_hp, s_f_e, t_s_r,
              w)

  static void Request(const Callback& callback);
  void Succeed() override;
};

struct DefenceMain : ReadRequest<DefenceMain> {
  std::vector<TopRanking> c_s_r;
  FIELDS_WITH(HttpHandler, c_s_r)

  static void Request(const Callback& callback) { Post({}, callback); }
};

// Reports a round of the defence.
struct DefenceEnd : ServerRequest<DefenceEnd, BattleRewards, SupplyBoxes> {
  static constexpr bool isQuiet = true;
  int last_round = 0;
  int t_d = 0, t_d_r = 0, t_d_k = 0, t_d_d = 0;  // total rounds, the best one, total kills and deaths
  int d_d = 0, d_d_p = 0;                        // rounds and runs today
  int d_f_e = 0;                                 // experience of the fellowship
  FIELDS_WITH(ServerRequest, last_round, t_d, t_d_r, t_d_k, t_d_d, d_d, d_d_p, d_f_e)

  static void Request(const std::string& point, const Callback& callback);
  void Succeed() override;
};

// Raises a fellowship whose level is full, and pays a mod.
struct FellowshipReward : ServerRequest<FellowshipReward> {
  enum Kind { summon = 0, defence = 1, conquest = 2 };
  int mod_id = 0;
  FIELDS_WITH(HttpHandler, mod_id)

  static void Request(int kind, const Callback& callback);
  void Succeed() override;

 private:
  int FellowKind = summon;
};
