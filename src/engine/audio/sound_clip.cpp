#include "engine/audio/sound_clip.h"

#include "engine/audio/mixer.h"
#include "engine/audio/sound_file.h"
#include "engine/base/budget.h"
#include "engine/base/log.h"
#include "engine/data/assets.h"

namespace engine {

REGISTER_ASSET(SoundClip, "ogg", "wav")

std::unique_ptr<SoundClip> SoundClip::read(std::string_view file, const std::string& name) {
  const double length = lengthOfSound(file);
  if (length <= 0 || length > budget::soundSeconds) {
    logWarning("The sound " + name + (length > 0 ? " is too long" : " is neither an OGG nor a WAV file, or damaged"));
    return nullptr;
  }
  auto clip = std::make_unique<SoundClip>();
  clip->name = name;
  clip->length = float(length);
  clip->sound = std::make_shared<Sound>();
  clip->sound->name = name;
  clip->sound->file = file;
  return clip;
}

}  // namespace engine
