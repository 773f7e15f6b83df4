#include "engine/audio/sound_length.h"

#include <algorithm>
#include <cstdint>
#include <cstring>
#include <stdexcept>

#include "engine/base/budget.h"

namespace engine {

namespace {

[[noreturn]] void refuse(const char* why) { throw std::runtime_error(why); }

// Zero beyond the end.
template <class T>
T numberAt(std::string_view file, std::size_t at) {
  T number = 0;
  if (at < file.size() && file.size() - at >= sizeof(T)) std::memcpy(&number, file.data() + at, sizeof(T));
  return number;
}

// One Vorbis stream of an OGG file. Others can be woven into it, such as a picture, or follow it.
struct OggStream {
  std::uint32_t serial = 0, rate = 0;
  std::int64_t mostInAPacket = 0;  // samples
  std::int64_t begin = 0, end = 0;

  double seconds() const { return rate > 0 ? double(std::max<std::int64_t>(end - begin, 0)) / rate : 0; }
};

// A page tells how many samples there are up to its end, also where the file was cut out of a longer one.
double lengthOfOgg(std::string_view file) {
  constexpr std::size_t header = 27;
  constexpr std::string_view vorbis = "\1vorbis";
  OggStream stream;
  double seconds = 0;
  for (std::size_t at = 0; (at = file.find("OggS", at)) != file.npos;) {
    const auto samples = numberAt<std::int64_t>(file, at + 6);
    const auto serial = numberAt<std::uint32_t>(file, at + 14);
    const std::string_view sizes =
        file.substr(std::min(at + header, file.size()), numberAt<std::uint8_t>(file, at + 26));
    const std::size_t inside = at + header + sizes.size();
    if (file.substr(std::min(inside, file.size()), vorbis.size()) == vorbis) {
      seconds += stream.seconds();
      stream = {serial, numberAt<std::uint32_t>(file, inside + 12),
                std::int64_t(1) << (numberAt<std::uint8_t>(file, inside + 28) >> 4) >> 1};
    } else if (serial == stream.serial && samples > 0) {
      const auto packets = std::ranges::count_if(sizes, [](char size) { return size != '\xFF'; });
      if (stream.end == 0) stream.begin = std::max<std::int64_t>(samples - packets * stream.mostInAPacket, 0);
      stream.end = samples;
    }
    at = inside;
    for (const char size : sizes) at += std::uint8_t(size);
  }
  if (stream.rate == 0) refuse("it is an OGG without Vorbis in it");
  return seconds + stream.seconds();
}

double lengthOfWav(std::string_view file) {
  enum : std::uint16_t {
    Plain = 1,
    MicrosoftAdpcm = 2,
    Float = 3,
    ALaw = 6,
    MuLaw = 7,
    ImaAdpcm = 17,
    Listed = 0xFFFE
  };
  std::uint16_t form = 0, blockBytes = 0, samplesOfBlock = 1, bits = 0;
  std::uint32_t rate = 0;
  for (std::size_t at = 12; at + 8 < file.size();) {
    const std::string_view kind = file.substr(at, 4);
    const std::size_t size = numberAt<std::uint32_t>(file, at + 4);
    at += 8;
    if (kind == "fmt ") {
      form = numberAt<std::uint16_t>(file, at);
      rate = numberAt<std::uint32_t>(file, at + 4);
      blockBytes = numberAt<std::uint16_t>(file, at + 12);
      bits = numberAt<std::uint16_t>(file, at + 14);
      if (form == MicrosoftAdpcm || form == ImaAdpcm) samplesOfBlock = numberAt<std::uint16_t>(file, at + 18);
      if (form == Listed) form = numberAt<std::uint16_t>(file, at + 24);
    } else if (kind == "data") {
      const bool isKnown = form == Plain || form == MicrosoftAdpcm || (form == Float && bits == 32) || form == ALaw ||
                           form == MuLaw || form == ImaAdpcm;
      if (!isKnown) refuse("it is a WAV of a kind that isn't read: 16 bits are");
      const std::size_t blocks = std::min(size, file.size() - at) / std::max<std::size_t>(blockBytes, 1);
      return rate > 0 ? double(blocks) * samplesOfBlock / rate : 0;
    }
    at += size + size % 2;
  }
  return 0;
}

}  // namespace

double lengthOfSound(std::string_view file) {
  const bool isOgg = file.starts_with("OggS");
  if (!isOgg && !file.starts_with("RIFF")) refuse("it is neither an OGG nor a WAV");
  const double seconds = isOgg ? lengthOfOgg(file) : lengthOfWav(file);
  if (seconds <= 0) refuse("it is damaged");
  return seconds <= budget::soundSeconds ? seconds : throw std::runtime_error("it is too long");
}

}  // namespace engine
