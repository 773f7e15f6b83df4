// Which heroes the player sends into which kind of battle. So far nobody is chosen.
#pragma once

#include <memory>
#include <vector>

#include "core/singleton.h"

class HeroData;

class LineupManager : public Singleton<LineupManager> {
  COMPONENT(LineupManager, Singleton<LineupManager>)

  enum KIND {
    FRIENDLY = 0,
    WORLD = 1,
    LEAGUE = 2,
    DEFENCE = 3,
    SUMMON = 4,
    CONQUEST = 5,
    COMPETITION = 6,
    PLUG = 7,
    MAX = 8,
  };

  // By slot, with none in the empty ones. When they must all be there, one that is empty leaves nobody.
  std::vector<std::shared_ptr<HeroData>> GetLineup(KIND kind, bool completed) const;
};
