// What is played often in a battle repeats itself as little as can be. Some sounds have several takes, in files of
// their own: "hit_1_2", "hit_1_2_b", "hit_1_2_c".
#pragma once

#include "engine/audio/audio_source.h"

// Plays the one that has rested longest, and softer the shorter that was: in a press all are heard, without a din.
// Returns its length in seconds, 0 without a sound.
float playRestedTake(const engine::Ref<engine::AudioSource>& source, const engine::Ref<engine::SoundClip>& first,
                     bool stopPlay);
// Loads the others, too.
void preloadTakes(const engine::Ref<engine::SoundClip>& first);
void forgetWhatWasHeard();
