#include "engine/audio/sound_clip.h"

#include "engine/audio/mixer.h"
#include "engine/audio/sound_file.h"
#include "engine/base/log.h"
#include "engine/data/assets.h"

namespace engine {

REGISTER_ASSET(SoundClip, "ogg")

std::unique_ptr<SoundClip> SoundClip::read(std::string_view file, const std::string& name) {
  auto clip = std::make_unique<SoundClip>();
  try {
    clip->length = float(lengthOfSound(file));
  } catch (const std::exception& problem) {
    return logWarning("The sound " + name + " can't be heard: " + problem.what()), nullptr;
  }
  clip->name = name;
  clip->sound = std::make_shared<Sound>();
  clip->sound->name = name;
  clip->sound->file = file;
  return clip;
}

}  // namespace engine
