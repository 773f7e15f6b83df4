// A sound as an asset.
#pragma once

#include <memory>
#include <string>
#include <string_view>

#include "engine/base/ref.h"

namespace engine {

struct Sound;  // engine/audio/mixer.h

struct SoundClip : Object {
  // From an OGG file; none, and a line in the log, when it is none. Only its length is read now, the samples
  // are decoded when it is first heard.
  static std::unique_ptr<SoundClip> read(std::string_view file, const std::string& name);

  std::string name;
  float length = 0;  // in seconds
  std::shared_ptr<Sound> sound;
};

}  // namespace engine
