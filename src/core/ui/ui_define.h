// Definitions for all screens: the servers' addresses, limits, colours of ranks, and formats of amounts and times.
#pragma once

#include <string>

#include "engine/base/math.h"
#include "rules/things.h"

class UIDefine {
 public:
  // How many copies of an item, mod or spray a player can own.
  static constexpr int ITEM_HAVE_MAX = thing::mostCopies;
  static constexpr int MOD_HAVE_MAX = thing::mostCopies;
  static constexpr int SPRAY_HAVE_MAX = thing::mostCopies;
  static constexpr int INVALID_VALUE = -1;

  static const float BATTLE_TIME_LIMIT;                      // seconds
  static constexpr float SUMMON_SUPPLY_BOX_REGEN_TIME = 60;  // seconds
  static constexpr int DEFENCE_SUPPLY_BOX_REGEN_ROUND = 5;   // rounds

  static std::string GOOGLE_PLAY_URL();  // the application's page in the store
  // Base addresses. All but URL_TEST_LOGIN end with "/".
  static std::string PATCH_URL();
  static inline std::string PATCH_URL_ASSETBUNDLE;  // of the content packages; empty until version.json was read
  static inline std::string GAME_SERVER_URL;        // empty until version.json was read
  static inline std::string URL_TEST_LOGIN;
  static inline std::string URL_AUTH;
  static inline std::string URL_GAME;

  // Whether logins may be sent to this server, which version.json names: only to this machine, or by HTTPS to a host
  // that the deployment names.
  static bool IS_GAME_SERVER(const std::string& url);
  // Sets the addresses of requests, which follow from GAME_SERVER_URL. The game code makes no difference.
  static void SET_SERVER_URL(const std::string& gameCode);

  using RANK = thing::Rank;
  using enum thing::Rank;
  static std::string GET_RANK_COLOR_STRING(int rank);  // "#EEEEEEFF"
  static engine::Color GET_RANK_COLOR(int rank, float alpha = 1);

  static std::string POINT_WITH_K(int point);                              // "999,999", "1,234K"
  static std::string TEXT_WITH_COUNT(const std::string& text, int count);  // "Ball x 12"
  // The goal is red until it is reached.
  static std::string TEXT_WITH_GOAL(const std::string& text, int count, int count_goal);
  static std::string TIME_STRING(int year, int month, int day, int h, int m);
  // "2 d 5 h"; with add_text "2 d 5 h left"; with only_day "2 d".
  static std::string COUNTDOWN_STRING(double sec, bool add_text, bool only_day);
};
