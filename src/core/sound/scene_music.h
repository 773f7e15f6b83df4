#pragma once

#include "core/sound/sound_manager.h"

// What begins with the present scene: the piece of its kind, but conquests and the later stages have their own.
SoundManager::Clip musicOfScene(SoundManager& sounds);
// What takes its place meanwhile.
SoundManager::Clip musicOfBosses(SoundManager& sounds);
SoundManager::Clip musicOfChainAttacks(SoundManager& sounds);
