#include "engine/audio/resampler.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <numbers>
#include <numeric>

namespace engine {

namespace {

constexpr int waves = 16;            // of the highest tone that is kept, on each side
constexpr double keptTones = 0.95;   // of those that both rates can hold
constexpr std::size_t together = 8;  // multiplied at once

// What a sample has to say at a distance from it, in samples. It fades out at the end of its reach.
double share(double distance, double tones, int reach) {
  if (std::abs(distance) >= reach) return 0;
  const double angle = std::numbers::pi * distance, fade = std::cos(angle / reach / 2);
  return (distance == 0 ? tones : std::sin(angle * tones) / angle) * fade * fade;
}

}  // namespace

Resampler::Resampler(int from, int to) : phases_(to / std::gcd(from, to)), step_(from / std::gcd(from, to)) {
  const double tones = keptTones * std::min(1., double(to) / from);
  reach_ = (int(waves / tones) + 1) & ~1;
  old_.assign(2 * std::size_t(reach_ - 1), 0);
  for (int phase = 0; phase < phases_; ++phase) {
    const std::size_t begin = shares_.size();
    double sum = 0;
    for (int i = 1 - reach_; i <= reach_; ++i) {
      const double own = share(i - double(phase) / phases_, tones, reach_);
      shares_.insert(shares_.end(), 2, float(own));
      sum += own;
    }
    std::for_each(shares_.begin() + std::ptrdiff_t(begin), shares_.end(), [sum](float& own) { own /= float(sum); });
  }
}

std::vector<float> Resampler::next(const std::vector<float>& samples) {
  old_.insert(old_.end(), samples.begin(), samples.end());
  std::vector<float> made;
  made.reserve(samples.size() * std::size_t(phases_) / std::size_t(step_) + 2);
  const std::size_t window = 4 * std::size_t(reach_);
  while (2 * next_ + window <= old_.size()) {
    const float *old = &old_[2 * next_], *own = &shares_[std::size_t(phase_) * window];
    std::array<float, together> sums{};
    for (std::size_t i = 0; i < window; i += together)
      for (std::size_t j = 0; j < together; ++j) sums[j] += old[i + j] * own[i + j];
    made.push_back(sums[0] + sums[2] + sums[4] + sums[6]);
    made.push_back(sums[1] + sums[3] + sums[5] + sums[7]);
    phase_ += step_;
    next_ += std::size_t(phase_ / phases_);
    phase_ %= phases_;
  }
  const std::size_t done = std::min(next_, old_.size() / 2);
  old_.erase(old_.begin(), old_.begin() + std::ptrdiff_t(2 * done));
  next_ -= done;
  return made;
}

}  // namespace engine
