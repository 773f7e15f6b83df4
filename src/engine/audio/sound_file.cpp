#include "engine/audio/sound_file.h"

#include <SDL2/SDL.h>
#include <vorbis/vorbisfile.h>

#include <algorithm>
#include <array>
#include <cmath>
#include <cstring>
#include <memory>
#include <optional>
#include <stdexcept>
#include <string_view>
#include <utility>

#include "engine/audio/mixer.h"
#include "engine/audio/resampler.h"
#include "engine/base/budget.h"

namespace engine {

namespace {

constexpr int mostRate = 192'000;  // no real file has more

// Where the speakers stand that a file has samples for, by their number: left, right and centre, a capital letter
// behind the listener, and "-" for one that only rumbles.
using Speakers = std::array<std::string_view, 8>;
constexpr Speakers ofOgg{"c", "lr", "lcr", "lrLR", "lcrLR", "lcrLR-", "lcrLRC-", "lcrLRLR-"};
constexpr Speakers ofWav{"c", "lr", "lrc", "lrLR", "lrcLR", "lrc-LR", "lrc-CLR", "lrc-LRLR"};

// How much of them each ear hears.
struct Shares {
  float left, right;
};
Shares heard(char speaker) {
  constexpr float aside = 0.7071f;
  switch (speaker) {
    case 'l': return {1, 0};
    case 'r': return {0, 1};
    case 'L': return {aside, 0};
    case 'R': return {0, aside};
    case '-': return {0, 0};
    default: return {aside, aside};
  }
}

// Takes samples as a file has them, and adds them to others as the mixer wants them.
class Converter {
 public:
  Converter(const Speakers& speakers, int count, long rate, std::vector<std::int16_t>& samples)
      : rate_(rate), samples_(samples), begin_(samples.size()) {
    if (rate < 1 || rate > mostRate || count < 1 || count > int(speakers.size()))
      throw std::runtime_error("no sound is like that");
    Shares sum{};
    for (const char speaker : speakers[std::size_t(count - 1)]) {
      const Shares own = shares_.emplace_back(heard(speaker));
      sum = {sum.left + own.left, sum.right + own.right};
    }
    for (Shares& own : shares_) own = {own.left / sum.left, own.right / sum.right};
    if (rate != samplesPerSecond) resampler_.emplace(int(rate), samplesPerSecond);
  }

  // So many moments; sample(moment, speaker) is from -1 to 1.
  template <class Sample>
  void add(long moments, Sample sample) {
    moments_ += moments;
    if (double(begin_ / 2) / samplesPerSecond + double(moments_) / double(rate_) > budget::soundSeconds)
      throw std::runtime_error("it is too long");
    std::vector<float> ears(2 * std::size_t(moments));
    float* ear = ears.data();
    for (long moment = 0; moment < moments; ++moment) {
      float left = 0, right = 0;
      for (std::size_t speaker = 0; speaker < shares_.size(); ++speaker) {
        const float own = sample(moment, speaker);
        left += own * shares_[speaker].left;
        right += own * shares_[speaker].right;
      }
      *ear++ = left;
      *ear++ = right;
    }
    put(ears);
  }
  void finish() {
    if (resampler_) put(std::vector<float>(2 * std::size_t(rate_)));  // the silence that the last ones go over into
    samples_.resize(begin_ + 2 * std::size_t(std::ceil(double(moments_) * samplesPerSecond / double(rate_))));
  }

 private:
  void put(const std::vector<float>& ears) {
    const std::vector<float> resampled = resampler_ ? resampler_->next(ears) : std::vector<float>();
    const std::vector<float>& ready = resampler_ ? resampled : ears;
    const std::size_t before = samples_.size();
    samples_.resize(before + ready.size());
    std::ranges::transform(ready, samples_.begin() + std::ptrdiff_t(before), [](float sample) {
      return std::int16_t(std::lrint(std::clamp(sample * 32768, -32768.f, 32767.f)));
    });
  }

  const long rate_;
  std::vector<std::int16_t>& samples_;
  const std::size_t begin_;
  std::vector<Shares> shares_;
  std::optional<Resampler> resampler_;
  long moments_ = 0;
};

// What is woven into a file beside its sound is passed over. Sounds that follow each other are heard so.
void readOgg(std::string_view file, std::vector<std::int16_t>& samples) {
  const auto read = [](void* to, std::size_t size, std::size_t count, void* from) {
    std::string_view& rest = *static_cast<std::string_view*>(from);
    const std::size_t taken = rest.copy(static_cast<char*>(to), size * count);
    rest.remove_prefix(taken);
    return taken;
  };
  OggVorbis_File ogg;
  if (ov_open_callbacks(&file, &ogg, nullptr, 0, {read, nullptr, nullptr, nullptr}) != 0)
    throw std::runtime_error("its first pages are damaged");
  std::optional<Converter> converter;
  int stream = -1;
  for (;;) {
    float** ears = nullptr;
    int next = 0;
    const long count = ov_read_float(&ogg, &ears, samplesPerSecond, &next);
    if (count == 0) break;
    if (count < 0) continue;  // past some damage
    if (std::exchange(stream, next) != next) {
      if (converter) converter->finish();
      const vorbis_info& info = *ov_info(&ogg, -1);
      converter.emplace(ofOgg, info.channels, info.rate, samples);
    }
    converter->add(count, [ears](long moment, std::size_t speaker) { return ears[speaker][moment]; });
  }
  if (converter) converter->finish();
  ov_clear(&ogg);
}

float sampleAt(const Uint8* bytes, SDL_AudioFormat format) {
  const auto as = [bytes]<class T>(T number) { return std::memcpy(&number, bytes, sizeof number), float(number); };
  switch (format) {
    case AUDIO_U8: return (as(Uint8()) - 128) / 128;
    case AUDIO_S16LSB: return as(Sint16()) / 32768;
    case AUDIO_S32LSB: return as(Sint32()) / 2147483648.f;
    case AUDIO_F32LSB: return as(0.f);
    default: throw std::runtime_error("no sound is like that");
  }
}

void readWav(std::string_view file, std::vector<std::int16_t>& samples) {
  SDL_AudioSpec form{};
  Uint8* loaded = nullptr;
  Uint32 size = 0;
  if (!SDL_LoadWAV_RW(SDL_RWFromConstMem(file.data(), int(file.size())), 1, &form, &loaded, &size))
    throw std::runtime_error(SDL_GetError());
  const std::unique_ptr<Uint8, decltype(&SDL_FreeWAV)> bytes(loaded, SDL_FreeWAV);
  Converter converter(ofWav, form.channels, form.freq, samples);
  const std::size_t sample = SDL_AUDIO_BITSIZE(form.format) / 8, all = sample * form.channels;
  for (std::size_t at = 0; at + all <= size; at += all * std::size_t(form.freq))
    converter.add(std::min<long>(long((size - at) / all), form.freq), [&](long moment, std::size_t speaker) {
      return sampleAt(&loaded[at + std::size_t(moment) * all + speaker * sample], form.format);
    });
  converter.finish();
}

}  // namespace

std::vector<std::int16_t> readSound(std::string_view file) {
  std::vector<std::int16_t> samples;
  (file.starts_with("OggS") ? readOgg : readWav)(file, samples);
  return samples;
}

}  // namespace engine
