// The stages of the world map. Each has a number of parts, and then nine levels of challenge.
#pragma once

#include <array>
#include <string>

#include "core/table.h"

class StageDataScript : public Table<StageDataScript> {
 public:
  enum KIND { ADVENTURE = 0, SURVIVAL = 1 };
  enum ENV { NONE = 0, HOT = 1, RAIN = 2, SNOW = 3, FOG = 4, DUST = 5, MAGNETIC = 6, ALL = 7 };
  static constexpr int CHALLENGE_MAX = 9;

  int ID = 0;
  std::string Name;
  std::string Tip;
  int BossName = 0;  // the unit whose name is told
  std::string BossDesc;
  int Hero = 0;    // the recommended one
  int HeroID = 0;  // the unit that leads the enemies
  // By level, 0 for the stage itself: two ranks, "10;20".
  std::array<std::string, CHALLENGE_MAX + 1> ChallengeValue;
  KIND Kind = ADVENTURE;
  int LinkUnit = 0;  // 0: none
  int SubStageCount = 0;
  ENV Env = NONE;                             // of the challenges
  std::array<float, CHALLENGE_MAX> EnvValue;  // how strong it is, by level from 1 on

  void read(Cells& row);
};
