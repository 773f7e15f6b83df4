#pragma once

#include "engine/audio/sound_clip.h"

namespace engine {

// A piece of music takes a while to decode, and holds up all sounds that come after it. This does so before it is
// played, on the thread that decodes.
void decodeAhead(const Ref<SoundClip>& clip);

}  // namespace engine
