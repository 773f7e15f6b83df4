// Knows which kind of scene is loaded.
#pragma once

#include "core/singleton.h"

class GameMaster : public Singleton<GameMaster> {
  COMPONENT(GameMaster, Singleton<GameMaster>)

  enum SceneType {
    UIFLOW = 0,
    STAGE = 1,
    LEAGUE = 2,
    WARISLAND_SUMMON = 3,
    WARISLAND_DEFENCE = 4,
    FRIENDLY = 5,
    CONQUEST = 6,
  };
  SceneType LoadedScene = UIFLOW;
};
