// Adds up the playing sounds. SDL_mixer isn't used: it fades by whole buffers, which clicks, can't end a loop after its
// current round, and needs fifteen libraries, which would delay the start.
#pragma once

#include <atomic>
#include <cstdint>
#include <memory>
#include <mutex>
#include <span>
#include <string>
#include <vector>

namespace engine {

// Sample rate. All our sounds are produced at this rate, because conversion would cut off their last milliseconds.
inline constexpr int samplesPerSecond = 32000;

// What a clip shares with the threads that decode and play it.
struct Sound {
  std::string name;
  std::string file;                   // the bytes of an OGG file
  std::vector<std::int16_t> samples;  // left and right in turn; set once, before `decoded`
  std::atomic<bool> decoded = false;
};

// A playing sound. The game may change the atomic fields at any time; the mixer changes the volume gradually.
struct Voice {
  std::shared_ptr<const Sound> sound;
  std::atomic<float> volume = 1;
  std::atomic<bool> loop = false;
  std::atomic<bool> stopped = false;

  // Used by the mixer alone: the position in `samples`, and the current volume.
  std::size_t next = 0;
  float gain = 0;
};

class Mixer {
 public:
  std::atomic<float> volume = 1;  // of all sounds

  // Returns false, and doesn't play the voice, if the same sound is playing at least as loud and began less than 40 ms
  // ago. Loops always play. If too many voices play, the oldest that doesn't loop is stopped.
  bool add(std::shared_ptr<Voice> voice);
  void mix(std::span<std::int16_t> out);
  void keepLoops();  // removes all other voices; for times when nothing calls `mix`

 private:
  std::mutex mutex_;
  std::vector<std::shared_ptr<Voice>> voices_;  // the oldest first
  std::vector<float> sum_;
};

}  // namespace engine
