#include "engine/audio/sound_file.h"

#include <SDL2/SDL_audio.h>
#include <SDL2/SDL_error.h>
#include <vorbis/vorbisfile.h>

#include <cstdio>
#include <memory>
#include <stdexcept>

#include "engine/audio/mixer.h"

namespace engine {

namespace {

struct Ogg : OggVorbis_File {
  explicit Ogg(std::string_view file) {
    std::FILE* const stream = ::fmemopen(const_cast<char*>(file.data()), file.size(), "rb");
    if (stream && ov_open(stream, this, nullptr, 0) == 0) return;
    if (stream) std::fclose(stream);
    throw std::runtime_error("it is no OGG, or damaged");
  }
  ~Ogg() { ov_clear(this); }
  Ogg(const Ogg&) = delete;
};

}  // namespace

double lengthOfSound(std::string_view file) {
  Ogg ogg(file);
  return ov_time_total(&ogg, -1);
}

std::vector<std::int16_t> readSound(std::string_view file) {
  Ogg ogg(file);
  const vorbis_info& form = *ov_info(&ogg, -1);
  const std::unique_ptr<SDL_AudioStream, decltype(&SDL_FreeAudioStream)> converter(
      SDL_NewAudioStream(AUDIO_S16SYS, Uint8(form.channels), int(form.rate), AUDIO_S16SYS, 2, samplesPerSecond),
      SDL_FreeAudioStream);
  if (!converter) throw std::runtime_error(SDL_GetError());
  char block[16 * 1024];
  while (const long size = ov_read(&ogg, block, sizeof block, 0, sizeof(std::int16_t), 1, nullptr))
    if (size > 0) SDL_AudioStreamPut(converter.get(), block, int(size));  // otherwise the data is damaged, and skipped
  SDL_AudioStreamFlush(converter.get());
  std::vector<std::int16_t> samples(std::size_t(SDL_AudioStreamAvailable(converter.get())) / sizeof(std::int16_t));
  SDL_AudioStreamGet(converter.get(), samples.data(), int(samples.size() * sizeof samples[0]));
  return samples;
}

}  // namespace engine
