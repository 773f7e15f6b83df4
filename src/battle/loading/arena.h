// Conquests borrow the arenas of the war island, with their rules.
#pragma once

#include "app/game_master.h"

// The loaded scene's type; for a conquest's defence or raid, that of the war island's.
GameMaster::SceneType loadedArena();
