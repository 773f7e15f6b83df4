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
constexpr std::size_t together = 2 * (samplesPerSecond / 25);  // positions in `samples`
// The mixer compresses samples above the knee. A single sound hardly reaches it.
constexpr float loudest = std::numeric_limits<std::int16_t>::max(), knee = 0.7f * loudest;

bool covers(const Voice& playing, const Voice& added) {
  return playing.sound == added.sound && !playing.loop && !added.loop && !playing.stopped && playing.next < together &&
         playing.volume >= added.volume;
}

// Adds a voice to the sum. Returns false if the voice has ended.
bool addTo(std::span<float> sum, Voice& voice, float volume) {
  if (!voice.sound->decoded) return !voice.stopped;
  const std::vector<std::int16_t>& samples = voice.sound->samples;
  const float aim = voice.stopped ? 0 : voice.volume * volume;
  for (std::size_t i = 0; i + 1 < sum.size(); i += 2) {
    if (voice.next + 1 >= samples.size()) {
      if (!voice.loop || samples.empty()) return false;
      voice.next = 0;
    }
    voice.gain += std::clamp(aim - voice.gain, -glide, glide);
    for (std::size_t ear = 0; ear < 2; ++ear) sum[i + ear] += voice.gain * float(samples[voice.next++]);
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

void Mixer::keepLoops() {
  const std::scoped_lock lock(mutex_);
  std::erase_if(voices_, [](const auto& voice) { return !voice->loop || voice->stopped; });
}

void Mixer::mix(std::span<std::int16_t> out) {
  const std::scoped_lock lock(mutex_);
  sum_.assign(out.size(), 0);
  std::erase_if(voices_, [this](const auto& voice) { return !addTo(sum_, *voice, volume); });
  std::ranges::transform(sum_, out.begin(), [](float sample) { return std::int16_t(bent(sample)); });
}

}  // namespace engine
