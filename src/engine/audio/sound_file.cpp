#include "engine/audio/sound_file.h"

#include <SDL2/SDL.h>
#include <vorbis/vorbisfile.h>

#include <algorithm>
#include <cmath>
#include <cstring>
#include <memory>
#include <span>
#include <stdexcept>

#include "engine/audio/mixer.h"
#include "engine/base/budget.h"

namespace engine {

namespace {

constexpr int mostRate = 192'000, mostEars = 8;  // no real file has more

// Takes samples as the file has them, and gives them as the mixer wants them.
class Converter {
 public:
  Converter(SDL_AudioFormat format, int ears, int rate)
      : frameBytes_(std::size_t(SDL_AUDIO_BITSIZE(format) / 8 * ears)),
        rate_(rate),
        silence_(format == AUDIO_U8 ? '\x80' : '\0') {
    if (rate < 1 || rate > mostRate || ears < 1 || ears > mostEars) throw std::runtime_error("no sound is like that");
    stream_.reset(SDL_NewAudioStream(format, std::uint8_t(ears), rate, AUDIO_S16SYS, 2, samplesPerSecond));
    if (!stream_) throw std::runtime_error(SDL_GetError());
  }

  void add(std::span<const char> bytes) {
    frames_ += bytes.size() / frameBytes_;
    if (double(frames_) / rate_ > budget::soundSeconds) throw std::runtime_error("it is too long");
    put(bytes);
  }
  // At another rate the stream holds the last samples back until it knows what they go over into: silence.
  std::vector<std::int16_t> finish() {
    put(std::vector<char>(std::size_t(rate_ / 4) * frameBytes_, silence_));
    samples_.resize(2 * std::size_t(std::ceil(double(frames_) * samplesPerSecond / rate_)));
    samples_.shrink_to_fit();
    return std::move(samples_);
  }

 private:
  // A tenth of a second at a time: at a low rate each frame becomes thousands.
  void put(std::span<const char> bytes) {
    const std::size_t most = std::size_t(std::max(rate_ / 10, 1)) * frameBytes_;
    while (!bytes.empty()) {
      const std::span<const char> part = bytes.first(std::min(most, bytes.size()));
      if (SDL_AudioStreamPut(stream_.get(), part.data(), int(part.size())) != 0)
        throw std::runtime_error(SDL_GetError());
      take();
      bytes = bytes.subspan(part.size());
    }
  }
  void take() {
    const int bytes = SDL_AudioStreamAvailable(stream_.get());
    const std::size_t before = samples_.size();
    samples_.resize(before + std::size_t(bytes) / sizeof(std::int16_t));
    SDL_AudioStreamGet(stream_.get(), samples_.data() + before, bytes);
  }

  struct Free {
    void operator()(SDL_AudioStream* stream) const { SDL_FreeAudioStream(stream); }
  };
  std::unique_ptr<SDL_AudioStream, Free> stream_;
  const std::size_t frameBytes_;
  const int rate_;
  const char silence_;
  std::size_t frames_ = 0;
  std::vector<std::int16_t> samples_;
};

// Zero beyond the end.
template <class T>
T numberAt(std::string_view file, std::size_t at) {
  T number = 0;
  if (at < file.size() && file.size() - at >= sizeof(T)) std::memcpy(&number, file.data() + at, sizeof(T));
  return number;
}

// The first page tells the rate, the last one how many samples there are up to its end.
double lengthOfOgg(std::string_view file) {
  constexpr std::size_t header = 28;
  if (file.substr(std::min(header, file.size()), 7) != "\1vorbis") return 0;
  const auto rate = numberAt<std::uint32_t>(file, header + 12);
  const auto samples = numberAt<std::int64_t>(file, file.rfind("OggS") + 6);
  return rate > 0 ? double(samples) / rate : 0;
}

class OggFile {
 public:
  explicit OggFile(std::string_view file) : left_(file), whole_(file) {
    const ov_callbacks reading{read, seek, nullptr, tell};
    if (ov_open_callbacks(this, &file_, nullptr, 0, reading) != 0) throw std::runtime_error("no OGG file");
  }
  ~OggFile() { ov_clear(&file_); }
  OggFile(const OggFile&) = delete;

  std::vector<std::int16_t> decode(const std::stop_token& stop) {
    const vorbis_info& info = *ov_info(&file_, -1);
    Converter converter(AUDIO_S16SYS, info.channels, int(std::min<long>(info.rate, INT32_MAX)));
    alignas(std::int16_t) char block[4096];
    constexpr int bytesOfASample = 2, isSigned = 1;
    int first = 0, stream = 0;  // a file may hold several, each with its own rate
    while (!stop.stop_requested()) {
      const long count =
          ov_read(&file_, block, sizeof block, SDL_BYTEORDER == SDL_BIG_ENDIAN, bytesOfASample, isSigned, &stream);
      if (count <= 0 || stream != first) break;
      converter.add({block, std::size_t(count)});
    }
    return converter.finish();
  }

 private:
  static std::size_t read(void* to, std::size_t size, std::size_t count, void* file) {
    std::string_view& left = static_cast<OggFile*>(file)->left_;
    const std::size_t bytes = std::min(size * count, left.size());
    std::memcpy(to, left.data(), bytes);
    left.remove_prefix(bytes);
    return bytes / std::max<std::size_t>(size, 1);
  }
  static int seek(void* file, ogg_int64_t offset, int from) {
    OggFile& ogg = *static_cast<OggFile*>(file);
    const ogg_int64_t start = from == SEEK_SET ? 0 : from == SEEK_CUR ? tell(file) : ogg_int64_t(ogg.whole_.size());
    if (start + offset < 0 || start + offset > ogg_int64_t(ogg.whole_.size())) return -1;
    ogg.left_ = ogg.whole_.substr(std::size_t(start + offset));
    return 0;
  }
  static long tell(void* file) {
    const OggFile& ogg = *static_cast<OggFile*>(file);
    return long(ogg.whole_.size() - ogg.left_.size());
  }

  std::string_view left_;
  const std::string_view whole_;
  OggVorbis_File file_{};
};

// The library may have its own idea of a file's blocks, so it is asked for the length as well.
class WavFile {
 public:
  explicit WavFile(std::string_view file) {
    if (!SDL_LoadWAV_RW(SDL_RWFromConstMem(file.data(), int(file.size())), 1, &form_, &bytes_, &size_))
      throw std::runtime_error(SDL_GetError());
  }
  ~WavFile() { SDL_FreeWAV(bytes_); }
  WavFile(const WavFile&) = delete;

  double length() const {
    const int frameBytes = SDL_AUDIO_BITSIZE(form_.format) / 8 * form_.channels;
    return form_.freq > 0 && frameBytes > 0 ? double(size_) / frameBytes / form_.freq : 0;
  }
  std::vector<std::int16_t> decode() const {
    Converter converter(form_.format, form_.channels, form_.freq);
    converter.add({reinterpret_cast<const char*>(bytes_), size_});
    return converter.finish();
  }

 private:
  SDL_AudioSpec form_{};
  Uint8* bytes_ = nullptr;
  Uint32 size_ = 0;
};

bool isOgg(std::string_view file) { return file.starts_with("OggS"); }

}  // namespace

double lengthOfSound(std::string_view file) {
  if (isOgg(file)) return lengthOfOgg(file);
  try {
    return file.starts_with("RIFF") ? WavFile(file).length() : 0;
  } catch (const std::exception&) {
    return 0;
  }
}

std::vector<std::int16_t> decodeSound(std::string_view file, const std::stop_token& stop) {
  return isOgg(file) ? OggFile(file).decode(stop) : WavFile(file).decode();
}

}  // namespace engine
