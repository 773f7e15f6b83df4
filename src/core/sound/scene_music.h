#pragma once

#include "core/sound/sound_manager.h"

// The music at the start of the present scene: by the kind of scene; conquests and the later stages have their own.
SoundManager::Clip musicOfScene(SoundManager& sounds);
// These replace it during a boss fight or a chain attack.
SoundManager::Clip musicOfBosses(SoundManager& sounds);
SoundManager::Clip musicOfChainAttacks(SoundManager& sounds);
