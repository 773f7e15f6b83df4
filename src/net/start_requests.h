// Asks the server for a battle, of which it decides the seed and the opponent. So far no server answers: the callbacks
// never run.
#pragma once

#include <vector>

#include "data/hero_info.h"
#include "net/server_request.h"

struct StageStart : ServerRequest<StageStart> {
  int stage_id = 0;
  int stage_now = 0;
  std::string seed;
  FIELDS_WITH(HttpHandler, stage_id, stage_now, seed)

  static void Request(int stage_id, Callback callback);
};

struct LeagueStart : ServerRequest<LeagueStart> {
  std::string seed;
  int enemy_wp = 0;  // win points
  std::vector<HeroInfo> enemy_hero_info;
  std::string user_banner, enemy_banner;
  FIELDS_WITH(HttpHandler, seed, enemy_wp, enemy_hero_info, user_banner, enemy_banner)

  static void Request(int auto_count, Callback callback);
};

struct DefenceStart : ServerRequest<DefenceStart> {
  std::string seed;
  int start_round = 1;
  FIELDS_WITH(HttpHandler, seed, start_round)

  static void Request(int last_round, int auto_count, Callback callback);
};

struct SummonStart : ServerRequest<SummonStart> {
  std::string seed;
  FIELDS_WITH(HttpHandler, seed)

  static void Request(int summon_id, int auto_count, Callback callback);
};

struct FriendlyStart : ServerRequest<FriendlyStart> {
  std::string seed;
  std::vector<HeroInfo> enemy_hero_info;
  std::string user_banner, enemy_banner;
  FIELDS_WITH(HttpHandler, seed, enemy_hero_info, user_banner, enemy_banner)

  static void Request(const std::string& nickname, Callback callback);
};
