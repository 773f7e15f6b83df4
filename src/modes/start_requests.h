// Requests that start a battle. The server chooses its seed and, in the league, the opponent. All but StageStart first
// check that the line-up is full; those with `auto_count` also check the gold, unless `auto_count` is 0. If a check
// fails, the battle isn't requested, and no callback runs.
//
// `auto_count`: number of battles that the player has set up; 0 for the automatic repeats.
#pragma once

#include <vector>

#include "data/player/hero_info.h"
#include "data/player/lineup_manager.h"
#include "net/server_request.h"

struct BattleSeed {
  std::string seed;
  int achievements = 0;  // not used by the client
  FIELDS(seed, achievements)
};

// The team of another player.
struct Opponent {
  std::string enemy_nickname;
  int enemy_exp = 0, enemy_formation = 0;
  std::string enemy_chain_attack;
  std::vector<HeroInfo> enemy_hero_info;
  std::string user_banner, enemy_banner;  // texts as in BannerInfo
  FIELDS(enemy_nickname, enemy_exp, enemy_formation, enemy_chain_attack, enemy_hero_info, user_banner, enemy_banner)
};

struct StageStart : ServerRequest<StageStart, BattleSeed> {
  struct BinParameters {
    int stage_id = 0;
    int tutorial = 0;  // the tutorial's step that waits for this battle; 0: none
    std::string machine_id;
    FIELDS(stage_id, tutorial, machine_id)
  };
  int stage_id = 0, stage_now = 0;
  FIELDS_WITH(ServerRequest, stage_id, stage_now)

  static void Request(int stage, const Callback& callback);
};

struct LeagueStart : ServerRequest<LeagueStart, BattleSeed, Opponent> {
  struct BinParameters {
    int auto_count = 0;
    std::string machine_id;
    FIELDS((auto_count, "auto"), machine_id)
  };
  int enemy_wp = 0;  // the opponent's win points
  std::string r_h;   // ids of the heroes that rest this week; they fight with half their hit points
  FIELDS_WITH(ServerRequest, enemy_wp, r_h)

  static void Request(int auto_count, const Callback& callback);
  void Succeed() override;
};

struct FriendlyStart : ServerRequest<FriendlyStart, BattleSeed, Opponent> {
  static void Request(const std::string& nickname, const Callback& callback);
  void Succeed() override;
};

struct DefenceStart : ServerRequest<DefenceStart, BattleSeed> {
  struct BinParameters {
    int last_round = 0, auto_count = 0;
    std::string machine_id;
    FIELDS(last_round, (auto_count, "auto"), machine_id)
  };
  int start_round = 1;
  int d_d_p = 0;  // number of today's runs
  FIELDS_WITH(ServerRequest, start_round, d_d_p)

  static void Request(int last_round, int auto_count, const Callback& callback);
  void Succeed() override;
};

struct SummonStart : ServerRequest<SummonStart, BattleSeed> {
  struct BinParameters {
    int summon_id = 0, auto_count = 0;
    std::string machine_id;
    FIELDS(summon_id, (auto_count, "auto"), machine_id)
  };
  int summon_id = 0;
  FIELDS_WITH(ServerRequest, summon_id)

  // If the boss has fallen, gives it up and summons the next one first, at the same grade or the highest open one
  // below.
  static void Request(int boss, int auto_count, const Callback& callback);
  // Returns the mean of all ranks and techs; 0 without heroes.
  static float CalculationRTAvg(const LineupManager::Heroes& lineUpList);

 private:
  static void AutoInit(int rank, int auto_count, const Callback& callback);
  static void send(int boss, int auto_count, const Callback& callback);
};
