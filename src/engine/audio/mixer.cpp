#include "engine/audio/mixer.h"

#include <algorithm>
#include <cmath>
#include <limits>

namespace engine {

namespace {

constexpr int mostVoices = 32;
// Change of volume per sample: from silence to full volume in 5 ms. That is slow enough not to click, and fast enough
// for sounds that begin abruptly.
constexpr float glide = 1 / (0.005f * samplesPerSecond);

// Equal sounds within 40 ms aren't heard apart, they only add up to one that is too loud.
constexpr double together = 0.04 * samplesPerSecond;
// The mixer compresses samples above the knee. A single sound hardly reaches it.
constexpr float loudest = std::numeric_limits<std::int16_t>::max(), knee = 0.7f * loudest;

bool covers(const Voice& playing, const Voice& added) {
  return playing.sound == added.sound && !playing.loop && !added.loop && !playing.stopped && playing.next < together &&
         playing.volume >= added.volume;
}

// Stereo panning: even a sound at the very edge of the picture is heard on both sides. The sum of both is equally loud
// everywhere.
constexpr float separation = 0.7f;

// Interpolates between two samples. The last one is followed by the first.
float sampleAt(double place, std::size_t ear, const std::vector<std::int16_t>& samples) {
  const std::size_t before = 2 * std::size_t(place), after = before + 2 < samples.size() ? before + 2 : 0;
  return std::lerp(float(samples[before + ear]), float(samples[after + ear]), float(place - std::floor(place)));
}

// Adds a voice to the sum. Returns false if the voice has ended.
bool addTo(std::span<float> sum, Voice& voice, float volume) {
  if (!voice.sound->decoded) return !voice.stopped;
  const std::vector<std::int16_t>& samples = voice.sound->samples;
  const double length = double(samples.size() / 2);
  const float aim = voice.stopped ? 0 : voice.volume * volume;
  const float ears[] = {std::sqrt(1 - separation * voice.side), std::sqrt(1 + separation * voice.side)};
  for (std::size_t i = 0; i + 1 < sum.size(); i += 2) {
    if (voice.next >= length) {
      if (!voice.loop || samples.empty()) return false;
      voice.next = std::fmod(voice.next, length);
    }
    voice.gain += std::clamp(aim - voice.gain, -glide, glide);
    for (std::size_t ear = 0; ear < 2; ++ear)
      sum[i + ear] += voice.gain * ears[ear] * sampleAt(voice.next, ear, samples);
    voice.next += double(voice.speed);
  }
  return !voice.stopped || voice.gain > 0;
}

// Compresses what is above the knee, so that it stays below the limit: cut off there, it would crackle.
float bent(float sample) {
  const float over = std::abs(sample) - knee, room = loudest - knee;
  return over <= 0 ? sample : std::copysign(knee + room * std::tanh(over / room), sample);
}

}  // namespace

bool Mixer::add(std::shared_ptr<Voice> voice) {
  const std::scoped_lock lock(mutex_);
  if (std::ranges::any_of(voices_, [&](const auto& v) { return covers(*v, *voice); })) return false;
  if (std::ranges::count_if(voices_, [](const auto& v) { return !v->stopped; }) >= mostVoices) {
    const auto oldest = std::ranges::find_if(voices_, [](const auto& v) { return !v->stopped && !v->loop; });
    if (oldest != voices_.end()) (*oldest)->stopped = true;
  }
  voices_.push_back(std::move(voice));
  return true;
}

void Mixer::mix(std::span<std::int16_t> out) {
  const std::scoped_lock lock(mutex_);
  sum_.assign(out.size(), 0);
  std::erase_if(voices_, [this](const auto& voice) { return !addTo(sum_, *voice, volume); });
  std::ranges::transform(sum_, out.begin(), [](float sample) { return std::int16_t(bent(sample)); });
}

}  // namespace engine
