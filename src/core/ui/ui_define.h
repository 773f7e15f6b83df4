// What every screen shares: the servers' addresses, limits, rank colours, and how amounts and times are written.
#pragma once

#include <string>

#include "engine/base/math.h"
#include "rules/things.h"

class UIDefine {
 public:
  // The most of one kind that a player holds.
  static constexpr int ITEM_HAVE_MAX = thing::mostCopies;
  static constexpr int MOD_HAVE_MAX = thing::mostCopies;
  static constexpr int SPRAY_HAVE_MAX = thing::mostCopies;
  static constexpr int INVALID_VALUE = -1;

  static const float BATTLE_TIME_LIMIT;                      // seconds
  static constexpr float SUMMON_SUPPLY_BOX_REGEN_TIME = 60;  // seconds
  static constexpr int DEFENCE_SUPPLY_BOX_REGEN_ROUND = 5;   // rounds

  static std::string GOOGLE_PLAY_URL();  // the application's page in the store
  // Base addresses, each with a "/" at its end.
  static std::string PATCH_URL();
  static inline std::string PATCH_URL_ASSETBUNDLE;  // of the content packages; empty until the version is known
  static inline std::string GAME_SERVER_URL;        // empty until then, too
  static inline std::string URL_TEST_LOGIN;
  static inline std::string URL_AUTH;
  static inline std::string URL_GAME;

  // Whether logins may go to the server that a version file names: this machine, or one that the deployment names and
  // that is reached encrypted.
  static bool IS_GAME_SERVER(const std::string& url);
  // Makes the addresses of the requests from GAME_SERVER_URL. All servers have the same, whatever their game code.
  static void SET_SERVER_URL(const std::string& gameCode);

  using RANK = thing::Rank;
  using enum thing::Rank;
  static std::string GET_RANK_COLOR_STRING(int rank);  // "#EEEEEEFF"
  static engine::Color GET_RANK_COLOR(int rank, float alpha = 1);

  static std::string POINT_WITH_K(int point);                                             // "999,999", "1,234K"
  static std::string TEXT_WITH_COUNT(const std::string& text, int count);                 // "Ball x 12"
  static std::string TEXT_WITH_GOAL(const std::string& text, int count, int count_goal);  // red until it is reached
  static std::string TIME_STRING(int year, int month, int day, int h, int m);
  // "2 d 5 h"; with add_text "2 d 5 h left"; with only_day "2 d".
  static std::string COUNTDOWN_STRING(double sec, bool add_text, bool only_day);
};
