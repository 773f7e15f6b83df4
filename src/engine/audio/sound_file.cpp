#include "engine/audio/sound_file.h"

#include <SDL2/SDL.h>
#include <vorbis/codec.h>

#include <algorithm>
#include <bit>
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
    put(std::vector<char>(2 * std::size_t(rate_) * frameBytes_, silence_));
    samples_.resize(2 * std::size_t(std::ceil(double(frames_) * samplesPerSecond / rate_)));
    samples_.shrink_to_fit();
    return std::move(samples_);
  }

 private:
  // A second at a time: of other parts, the stream drops what doesn't fill a whole sample, and that clicks.
  void put(std::span<const char> bytes) {
    const std::size_t second = std::size_t(rate_) * frameBytes_;
    while (!bytes.empty()) {
      const std::span<const char> part = bytes.first(std::min(second - waiting_.size(), bytes.size()));
      waiting_.insert(waiting_.end(), part.begin(), part.end());
      bytes = bytes.subspan(part.size());
      if (waiting_.size() < second) return;
      if (SDL_AudioStreamPut(stream_.get(), waiting_.data(), int(second)) != 0)
        throw std::runtime_error(SDL_GetError());
      waiting_.clear();
      take();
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
  std::vector<char> waiting_;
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

// Of a book's entries, the lengths of their codes.
void passCodes(oggpack_buffer& header, long entries) {
  const bool isSorted = oggpack_read(&header, 1) == 1;
  if (isSorted) {
    oggpack_adv(&header, 5);
    for (long i = 0; i < entries;) {
      const long alike = oggpack_read(&header, std::bit_width(std::uint32_t(entries - i)));
      if (alike < 0) throw std::runtime_error("its books are damaged");
      i += alike;
    }
  } else {
    const bool hasGaps = oggpack_read(&header, 1) == 1;
    for (long i = 0; i < entries; ++i)
      if (!hasGaps || oggpack_read(&header, 1) == 1) oggpack_adv(&header, 5);
  }
}

void passNumbers(oggpack_buffer& header, long entries, long dimensions) {
  const long kind = oggpack_read(&header, 4);
  if (kind == 0) return;
  oggpack_adv(&header, 64);
  const int size = int(oggpack_read(&header, 4)) + 1;
  oggpack_adv(&header, 1);
  long count = entries * dimensions;
  if (kind == 1) {  // the entries are all ways to take one of so many in each dimension
    count = long(std::pow(entries, 1. / double(dimensions))) + 1;
    while (std::pow(count, dimensions) > double(entries)) --count;
  }
  oggpack_adv(&header, int(count) * size);
}

// The last header begins with books of the numbers that sounds are made of. Two hundred bytes can ask for millions of
// them, and the library makes room for all, partly on the stack.
void checkBooks(const ogg_packet& lastHeader) {
  oggpack_buffer header{};
  oggpack_readinit(&header, lastHeader.packet, int(lastHeader.bytes));
  oggpack_adv(&header, 7 * 8);
  double numbers = 0;
  for (long books = oggpack_read(&header, 8) + 1; books > 0; --books) {
    const bool isBook = oggpack_read(&header, 24) == 0x564342;
    const long dimensions = oggpack_read(&header, 16), entries = oggpack_read(&header, 24);
    if (!isBook || dimensions < 1 || entries < 1) throw std::runtime_error("its books are damaged");
    numbers += double(dimensions) * double(entries);
    if (numbers > budget::soundNumbers) throw std::runtime_error("its books are too long");
    passCodes(header, entries);
    passNumbers(header, entries, dimensions);
  }
}

// The first stream of an OGG file. The library has a simpler way to read one, but that looks up all streams first, by a
// call within a call for each, and reads their headers unchecked.
class OggFile {
 public:
  explicit OggFile(std::string_view file) {
    vorbis_info_init(&info_);
    vorbis_comment_init(&comment_);
    if (char* const buffer = ogg_sync_buffer(&pages_, long(file.size()))) {
      std::ranges::copy(file, buffer);
      ogg_sync_wrote(&pages_, long(file.size()));
    }
  }
  ~OggFile() {
    vorbis_block_clear(&block_);
    vorbis_dsp_clear(&decoder_);
    vorbis_comment_clear(&comment_);
    vorbis_info_clear(&info_);
    ogg_stream_clear(&stream_);
    ogg_sync_clear(&pages_);
  }
  OggFile(const OggFile&) = delete;

  std::vector<std::int16_t> decode(const std::stop_token& stop) {
    ogg_packet packet{};
    for (int header = 1; header <= 3; ++header) {
      if (!next(packet)) throw std::runtime_error("no OGG file");
      if (header == 3) checkBooks(packet);
      if (vorbis_synthesis_headerin(&info_, &comment_, &packet) != 0) throw std::runtime_error("no OGG file");
    }
    if (vorbis_synthesis_init(&decoder_, &info_) != 0) throw std::runtime_error("no OGG file");
    vorbis_block_init(&decoder_, &block_);

    Converter converter(AUDIO_S16SYS, info_.channels, int(std::min<long>(info_.rate, INT32_MAX)));
    while (!stop.stop_requested() && !packet.e_o_s && next(packet)) {
      if (vorbis_synthesis(&block_, &packet) == 0) vorbis_synthesis_blockin(&decoder_, &block_);
      float** ears = nullptr;
      const int count = vorbis_synthesis_pcmout(&decoder_, &ears);
      std::vector<std::int16_t> samples;
      for (int i = 0; i < count; ++i)
        for (int ear = 0; ear < info_.channels; ++ear)
          samples.push_back(std::int16_t(std::clamp(std::lrint(ears[ear][i] * 32768), -32768L, 32767L)));
      converter.add({reinterpret_cast<const char*>(samples.data()), samples.size() * sizeof(std::int16_t)});
      vorbis_synthesis_read(&decoder_, count);
    }
    return converter.finish();
  }

 private:
  bool next(ogg_packet& packet) {
    for (;;) {
      const int packets = ogg_stream_packetout(&stream_, &packet);
      if (packets > 0) return true;
      if (packets < 0) continue;  // past a gap
      ogg_page page{};
      const long bytes = ogg_sync_pageseek(&pages_, &page);
      if (bytes < 0 && ++damages_ < mostDamages) continue;  // past it
      if (bytes <= 0) return false;
      if (!stream_.body_data) ogg_stream_init(&stream_, ogg_page_serialno(&page));
      ogg_stream_pagein(&stream_, &page);  // unless it belongs to another stream
    }
  }

  // Where damage is, each few bytes can pretend to be a long page, and to sum them all up would take minutes.
  static constexpr int mostDamages = 1000;
  int damages_ = 0;
  ogg_sync_state pages_{};
  ogg_stream_state stream_{};
  vorbis_info info_{};
  vorbis_comment comment_{};
  vorbis_dsp_state decoder_{};
  vorbis_block block_{};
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
