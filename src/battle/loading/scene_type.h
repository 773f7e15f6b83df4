// The kinds of scene that GameMaster loads: the lobby, and one for each mode of battle.
#pragma once

// Base class of GameMaster, which lets other code write GameMaster::STAGE.
struct SceneTypes {
  enum SceneType {
    UIFLOW = 0,  // the lobby
    STAGE = 1,
    LEAGUE = 2,
    WARISLAND_SUMMON = 3,
    WARISLAND_DEFENCE = 4,
    FRIENDLY = 5,
    CONQUEST = 6,
  };
};
