// The week's missions of the world map: what the people there ask for, and how far the player is.
#pragma once

#include <string>

#include "core/tables/table.h"
#include "engine/base/fields.h"

class WorldMissionScript : public Table<WorldMissionScript> {
 public:
  // Their names are keys of texts: "SPARK_NAME".
  enum Npc : int { NONE = 0, SPARK = 1, ANN = 2, LULU = 3, JOE = 4, KAREN = 5, KIM = 6 };
  // What counts. The server judges it; here only the description speaks of it.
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
  int count = 0;  // the goal
  Type type = HeroLineupFeature;
  std::string type_value;
  std::string desc;

  void read(Cells& row);
};

// As the server counts it.
struct WorldMission {
  int i = 0;       // the mission; 0 for none
  int c = 0;       // how much is done
  bool r = false;  // the reward is taken
  FIELDS(i, c, r)
};
