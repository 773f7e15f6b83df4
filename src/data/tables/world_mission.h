// The weekly missions of the world map: the table of missions, and the player's progress.
#pragma once

#include <string>

#include "core/tables/table.h"
#include "engine/base/fields.h"

class WorldMissionScript : public Table<WorldMissionScript> {
 public:
  enum Npc : int { NONE = 0, SPARK = 1, ANN = 2, LULU = 3, JOE = 4, KAREN = 5, KIM = 6 };
  // What is counted. The server does this; the client only shows the description.
  enum Type : int {
    HeroLineupFeature = 1,
    HeroLineupSex = 2,
    HeroLineupRace = 3,
    UnitKill = 4,
    BattleConcept = 5,
    HeroLineupPattern = 6,
  };

  int id = 0;
  Npc npc = NONE;
  int count = 0;  // the number that is required
  Type type = HeroLineupFeature;
  std::string type_value;
  std::string desc;

  void read(Cells& row);
  static std::string nameOf(Npc giver);  // "" for NONE
};

// The progress of a mission, as sent by the server.
struct WorldMission {
  int i = 0;       // the mission's id; 0: none
  int c = 0;       // progress
  bool r = false;  // the reward was collected
  FIELDS(i, c, r)
};
