// Table of banners: the cards that show a player to others, with their pictures and one fact about the player.
#pragma once

#include <string>

#include "core/tables/table.h"

class BannerScript : public Table<BannerScript> {
 public:
  // The fact about the player that the card shows. The server sends its value; ConvertInfo formats it.
  enum INFO : int {
    NO_INFO = 0,
    DATE = 1,
    SYNC = 2,
    TotalLeague = 10,
    TotalLeagueKill = 11,
    LeagueBoxOpen = 12,
    LeagueObtainDate = 13,
    // How often the player has beaten a raid's boss, by the boss's id and rank
    ClearSummon_9400_D = 20,
    ClearSummon_9400_C = 21,
    ClearSummon_9400_B = 22,
    ClearSummon_9400_A = 23,
    ClearSummon_9400_S = 24,
    ClearSummon_9410_D = 30,
    ClearSummon_9410_C = 31,
    ClearSummon_9410_B = 32,
    ClearSummon_9410_A = 33,
    ClearSummon_9410_S = 34,
    ClearSummon_9420_D = 40,
    ClearSummon_9420_C = 41,
    ClearSummon_9420_B = 42,
    ClearSummon_9420_A = 43,
    ClearSummon_9420_S = 44,
    ClearSummon_9440_D = 50,
    ClearSummon_9440_C = 51,
    ClearSummon_9440_B = 52,
    ClearSummon_9440_A = 53,
    ClearSummon_9440_S = 54,
    ClearSummon_9430_D = 60,
    ClearSummon_9430_C = 61,
    ClearSummon_9430_B = 62,
    ClearSummon_9430_A = 63,
    ClearSummon_9430_S = 64,
    TotalDefence = 70,
    TotalDefenceRound = 71,
    TotalConquest = 80,
    TotalConquestWin = 81,
    TotalConquestKill = 82,
  };

  int ID = 0;        // also the number of its icon
  int b_p_id = 0;    // the card's background
  int b_p_c_id = 0;  // the character on the card; 0: none
  int b_i_p_id = 0;  // the picture behind the icon; 0: none
  INFO Info = NO_INFO;
  std::string info_desc;

  // Formats the value that the server sends for `Info`. Returns an empty text for an invalid date or experience.
  std::string ConvertInfo(const std::string& value) const;

  void read(Cells& row);
};
