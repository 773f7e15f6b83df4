#include "engine/audio/sound_clip.h"

#include <algorithm>
#include <cstdint>
#include <cstring>

#include "engine/audio/mixer.h"
#include "engine/base/log.h"
#include "engine/data/assets.h"

namespace engine {

REGISTER_ASSET(SoundClip, "ogg", "wav")

namespace {

// Zero beyond the end.
template <class T>
T numberAt(std::string_view file, std::size_t at) {
  T number = 0;
  if (at < file.size() && file.size() - at >= sizeof(T)) std::memcpy(&number, file.data() + at, sizeof(T));
  return number;
}

// The first page tells the rate, the last one how many samples there are up to its end.
double oggLength(std::string_view file) {
  constexpr std::size_t header = 28;
  if (file.substr(std::min(header, file.size()), 7) != "\1vorbis") return 0;
  const auto rate = numberAt<std::uint32_t>(file, header + 12);
  const auto samples = numberAt<std::int64_t>(file, file.rfind("OggS") + 6);
  return rate > 0 ? double(samples) / rate : 0;
}

// Blocks with a name of four letters and a size, each at an even place.
double wavLength(std::string_view file) {
  std::uint32_t bytesPerSecond = 0;
  for (std::size_t at = 12; at + 8 < file.size();) {
    const std::string_view block = file.substr(at, 4);
    const std::size_t size = std::min<std::size_t>(numberAt<std::uint32_t>(file, at + 4), file.size() - at - 8);
    if (block == "fmt ") bytesPerSecond = numberAt<std::uint32_t>(file, at + 16);
    if (block == "data") return bytesPerSecond > 0 ? double(size) / bytesPerSecond : 0;
    at += 8 + size + size % 2;
  }
  return 0;
}

}  // namespace

std::unique_ptr<SoundClip> SoundClip::read(std::string_view file, const std::string& name) {
  const double length = file.starts_with("OggS") ? oggLength(file) : file.starts_with("RIFF") ? wavLength(file) : 0;
  if (length <= 0) {
    logWarning("The sound " + name + " is neither an OGG nor a WAV file, or damaged");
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
