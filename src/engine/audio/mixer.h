// Adds up the sounds that play. SDL_mixer isn't used: it fades by whole buffers, which clicks, never lets go of a loop,
// and brings fifteen libraries along that the start would wait for.
#pragma once

#include <atomic>
#include <cstdint>
#include <memory>
#include <mutex>
#include <span>
#include <string>
#include <vector>

namespace engine {

// For each ear. All our sounds are made at this rate: changing it would cost them their last milliseconds.
inline constexpr int samplesPerSecond = 32000;

// What a clip shares with the threads that decode and play it.
struct Sound {
  std::string name;
  std::string file;                   // the bytes of an OGG file
  std::vector<std::int16_t> samples;  // left and right in turn; set once, before `decoded`
  std::atomic<bool> decoded = false;
};

// One sound under way. The game may change it at any time, and the mixer glides there.
struct Voice {
  std::shared_ptr<const Sound> sound;
  // Set before it plays.
  float speed = 1;  // 1.06 is half a tone higher, and that much shorter
  float side = 0;   // where it is heard, from -1 on the left to 1 on the right

  std::atomic<float> volume = 1;
  std::atomic<bool> loop = false;
  std::atomic<bool> stopped = false;

  // The mixer's own, once it plays: where it is, in samples for each ear, and how loud.
  double next = 0;
  float gain = 0;
};

class Mixer {
 public:
  std::atomic<float> volume = 1;  // of everything

  // False for what begins together with its like: it isn't heard. When too many play, the oldest that doesn't loop
  // gives way.
  bool add(std::shared_ptr<Voice> voice);
  void mix(std::span<std::int16_t> out);

 private:
  std::mutex mutex_;
  std::vector<std::shared_ptr<Voice>> voices_;  // the oldest first
  std::vector<float> sum_;
};

}  // namespace engine
