// Our leaderboards at the games service.
#pragma once

#include <string>

#include "core/tables/table.h"

class LeaderboardScript : public Table<LeaderboardScript, std::string> {
 public:
  int id = 0;  // only used for the texts
  std::string leaderboard_id;
  std::string name;
  std::string desc;

  std::string key() const { return leaderboard_id; }
  void read(Cells& row);
};
