// Asks the server for a battle, of which it decides the seed and the opponent. So far no server answers: the callbacks
// never run.
#pragma once

#include <functional>
#include <vector>

#include "data/hero_info.h"
#include "net/http_handler.h"

struct StageStart : HttpHandler {
  int stage_id = 0;
  int stage_now = 0;
  std::string seed;
  FIELDS_WITH(HttpHandler, stage_id, stage_now, seed)

  using Callback = std::function<void(const StageStart& reply)>;
  static void Request(int stage_id, Callback callback);
};

struct LeagueStart : HttpHandler {
  std::string seed;
  int enemy_wp = 0;  // win points
  std::vector<HeroInfo> enemy_hero_info;
  std::string user_banner, enemy_banner;
  FIELDS_WITH(HttpHandler, seed, enemy_wp, enemy_hero_info, user_banner, enemy_banner)

  using Callback = std::function<void(const LeagueStart& reply)>;
  static void Request(int auto_count, Callback callback);
};

struct DefenceStart : HttpHandler {
  std::string seed;
  int start_round = 1;
  FIELDS_WITH(HttpHandler, seed, start_round)

  using Callback = std::function<void(const DefenceStart& reply)>;
  static void Request(int last_round, int auto_count, Callback callback);
};

struct SummonStart : HttpHandler {
  std::string seed;
  FIELDS_WITH(HttpHandler, seed)

  using Callback = std::function<void(const SummonStart& reply)>;
  static void Request(int summon_id, int auto_count, Callback callback);
};

struct FriendlyStart : HttpHandler {
  std::string seed;
  std::vector<HeroInfo> enemy_hero_info;
  std::string user_banner, enemy_banner;
  FIELDS_WITH(HttpHandler, seed, enemy_hero_info, user_banner, enemy_banner)

  using Callback = std::function<void(const FriendlyStart& reply)>;
  static void Request(const std::string& nickname, Callback callback);
};
