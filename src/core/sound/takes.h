// Varies sounds that a battle plays often. Some sounds have several takes (recordings), in files of their own:
// "hit_1_2", "hit_1_2_b", "hit_1_2_c".
#pragma once

#include "engine/audio/audio_source.h"

// Plays the take that hasn't been played for the longest time; the shorter that time, the softer. So simultaneous hits
// are all heard, without becoming too loud. Returns the clip's length in seconds, 0 without a clip.
float playLeastRecentTake(const engine::Ref<engine::AudioSource>& source, const engine::Ref<engine::SoundClip>& first,
                          bool stopPlay);
// Loads the sound's other takes in advance.
void preloadTakes(const engine::Ref<engine::SoundClip>& first);
void clearTakes();
