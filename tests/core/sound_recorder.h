// Replaces the sound card, and records which sounds start.
#pragma once

#include <string>
#include <vector>

#include "engine/audio/sound_device.h"

struct SoundRecorder : engine::SoundDevice {
  std::vector<std::string> all;  // names of the clips

 private:
  void begin(const std::shared_ptr<engine::Voice>& voice) override {
    const std::string& name = voice->sound->name;
    all.push_back(name.substr(name.rfind('/') + 1));
  }
};
