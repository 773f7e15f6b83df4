// Sound output. Only a run in a window has it. The device opens with the first sound, on a thread of its own that also
// decodes, so that no frame waits for it.
#pragma once

#include <optional>

#include "engine/audio/mixer.h"
#include "engine/base/worker.h"

namespace engine {

class SoundDevice {
 public:
  SoundDevice();
  virtual ~SoundDevice();
  SoundDevice(const SoundDevice&) = delete;
  SoundDevice& operator=(const SoundDevice&) = delete;

  // nullptr if there is none, as in a run without a window.
  static SoundDevice* current();

  std::shared_ptr<Voice> play(const std::shared_ptr<Sound>& sound, float volume, bool loop);
  // Volume of all sounds, 0 to 1.
  void setVolume(float volume) { mixer_.volume = volume; }

 protected:
  // Plays the voice as soon as its sound is decoded. While there is no sound card, only loops wait for one.
  virtual void begin(const std::shared_ptr<Voice>& voice);

 private:
  void openIfClosed(double now);

  Mixer mixer_;
  // Used by the worker's thread alone while it exists.
  std::uint32_t opened_ = 0;      // SDL's id of the device; 0: none
  double nextAttempt_ = 0;        // real time; 0: at once
  std::optional<Worker> worker_;  // opens the device and decodes
};

}  // namespace engine
