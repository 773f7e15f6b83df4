// Replaces the sound card, and records which sounds start, and from which second on.
#pragma once

#include <string>
#include <vector>

#include "engine/audio/sound_device.h"

struct SoundRecorder : engine::SoundDevice {
  struct Beginning {
    std::string name;
    double from;
    std::shared_ptr<const engine::Voice> voice;
  };
  std::vector<Beginning> all;

 private:
  bool begin(const std::shared_ptr<engine::Voice>& voice) override {
    const std::string& name = voice->sound->name;
    all.push_back({name.substr(name.rfind('/') + 1), voice->next / engine::samplesPerSecond, voice});
    return true;
  }
};
