// What the game is heard on. A run in a window has one, the others have none. It opens with the first sound, on a
// thread of its own that also decodes, so that no frame waits for it.
#pragma once

#include <condition_variable>
#include <deque>
#include <thread>

#include "engine/audio/mixer.h"

namespace engine {

class SoundDevice {
 public:
  SoundDevice();
  virtual ~SoundDevice();
  SoundDevice(const SoundDevice&) = delete;
  SoundDevice& operator=(const SoundDevice&) = delete;

  // None in a run that isn't heard.
  static SoundDevice* current();

  struct Manner {
    float speed = 1, side = 0;
    float from = 0;  // seconds
  };
  std::shared_ptr<Voice> play(const std::shared_ptr<Sound>& sound, float volume, bool loop, const Manner& manner);
  // Of everything, 0 to 1.
  void setVolume(float volume) { mixer_.volume = volume; }

 protected:
  // To be heard as soon as its sound is decoded. False without a card.
  virtual bool begin(const std::shared_ptr<Voice>& voice);

 private:
  void run(const std::stop_token& stop);
  void decodeWhatIsAsked(const std::stop_token& stop);

  Mixer mixer_;
  std::atomic<bool> missing_ = false;  // the machine has no sound
  std::mutex mutex_;
  std::condition_variable_any asked_;
  std::deque<std::shared_ptr<Sound>> toDecode_;
  std::jthread thread_;
};

}  // namespace engine
