// What is played often in a battle repeats itself as little as can be. Some sounds have several takes, in files of
// their own: "hit_1_2", "hit_1_2_b", "hit_1_2_c".
#pragma once

#include "engine/audio/sound_clip.h"

// The take that has rested longest; none while all of them have just been heard.
engine::Ref<engine::SoundClip> restedTake(const engine::Ref<engine::SoundClip>& first);
// Loads the others, too.
void preloadTakes(const engine::Ref<engine::SoundClip>& first);
void forgetWhatWasHeard();
