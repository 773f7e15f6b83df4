// The leaderboards that the games service keeps for us.
#pragma once

#include <string>

#include "core/tables/table.h"

class LeaderboardScript : public Table<LeaderboardScript, std::string> {
 public:
  int id = 0;  // for the texts alone
  std::string leaderboard_id;
  std::string name;
  std::string desc;

  std::string key() const { return leaderboard_id; }
  void read(Cells& row);
};
