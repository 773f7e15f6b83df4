#pragma once

#include "core/sound/sound_manager.h"

// What begins with the present scene: the piece of its kind, but a conquest's battles bring their own.
SoundManager::Clip musicOfScene(SoundManager& sounds);
