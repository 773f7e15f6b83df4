// A sound as an asset.
#pragma once

#include <memory>
#include <string>
#include <string_view>

#include "engine/base/ref.h"

namespace engine {

struct Sound;  // engine/audio/mixer.h

struct SoundClip : Object {
  // Reads an OGG file; returns nullptr and logs a warning if it is invalid. Only the length is read now; the samples
  // are decoded when the sound is first played.
  static std::unique_ptr<SoundClip> read(std::string_view file, const std::string& name);

  std::string name;
  float length = 0;  // in seconds
  std::shared_ptr<Sound> sound;
};

}  // namespace engine
