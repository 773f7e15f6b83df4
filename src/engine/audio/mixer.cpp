#include "engine/audio/mixer.h"

#include <algorithm>
#include <limits>

namespace engine {

namespace {

constexpr int mostVoices = 32;
// From silence to full volume in 5 ms: too slow to click, too quick to blunt a knock.
constexpr float glide = 1 / (0.005f * samplesPerSecond);

// False when the voice has come to its end.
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
    sum[i] += voice.gain * samples[voice.next++];
    sum[i + 1] += voice.gain * samples[voice.next++];
  }
  return !voice.stopped || voice.gain > 0;
}

}  // namespace

void Mixer::add(std::shared_ptr<Voice> voice) {
  const std::scoped_lock lock(mutex_);
  if (std::ranges::count_if(voices_, [](const auto& v) { return !v->stopped; }) >= mostVoices) {
    const auto oldest = std::ranges::find_if(voices_, [](const auto& v) { return !v->stopped && !v->loop; });
    if (oldest != voices_.end()) (*oldest)->stopped = true;
  }
  voices_.push_back(std::move(voice));
}

void Mixer::mix(std::span<std::int16_t> out) {
  const std::scoped_lock lock(mutex_);
  sum_.assign(out.size(), 0);
  std::erase_if(voices_, [this](const auto& voice) { return !addTo(sum_, *voice, volume); });
  using Limits = std::numeric_limits<std::int16_t>;
  std::ranges::transform(sum_, out.begin(), [](float sample) {
    return std::int16_t(std::clamp<float>(sample, Limits::min(), Limits::max()));
  });
}

}  // namespace engine
