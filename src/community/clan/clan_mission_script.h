// Table of the clans' missions: a number of battles of one kind that the members fight together, for a reward.
#pragma once

#include <string>

#include "core/tables/table.h"

class ClanMissionScript : public Table<ClanMissionScript> {
 public:
  int id = 0;
  std::string name;
  // Number of battles. All but one are 0.
  int total_world = 0, total_league = 0, total_defence = 0, total_summon = 0;

  int GetClanMissionCount() const;  // the one that isn't 0

  void read(Cells& row);
};
