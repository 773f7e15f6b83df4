// What the members of a clan do together for a reward: so many battles of one kind.
#pragma once

#include <string>

#include "core/tables/table.h"

class ClanMissionScript : public Table<ClanMissionScript> {
 public:
  int id = 0;
  std::string name;
  // One of them is the goal, the others are 0.
  int total_world = 0, total_league = 0, total_defence = 0, total_summon = 0;

  int GetClanMissionCount() const;  // the goal

  void read(Cells& row);
};
