// Perceived loudness, nearly as ITU-R BS.1770 defines it: low frequencies count less, high ones more.
#pragma once

#include <algorithm>
#include <cmath>
#include <cstdint>
#include <numbers>
#include <span>
#include <vector>

#include "engine/audio/mixer.h"

namespace bench {

constexpr double silence = -70;  // decibels; everything below counts as silent

inline double decibels(double power) { return power > 0 ? std::max(silence, 10 * std::log10(power) - 0.691) : silence; }

class Loudness {
 public:
  // Adds samples, left and right in turn.
  void hear(std::span<const std::int16_t> samples) {
    for (std::size_t i = 0; i < samples.size(); ++i) {
      const double heard = ears[i % 2].hear(samples[i] / 32768.0);
      sum += heard * heard;
      if (i % 2 == 0 || ++count < tenth) continue;
      tenths.push_back(sum / tenth);
      sum = count = 0;
    }
  }
  // Returns the loudness of each 0.4 s, one value every 0.1 s.
  std::vector<double> moments() const {
    std::vector<double> all;
    for (std::size_t i = 4; i <= tenths.size(); ++i)
      all.push_back(decibels((tenths[i - 1] + tenths[i - 2] + tenths[i - 3] + tenths[i - 4]) / 4));
    return all;
  }
  // Returns the loudness without pauses: parts more than 10 dB below the average don't count.
  double whole() const { return average(average(silence) - 10); }

 private:
  static constexpr int tenth = samplesPerSecond / 10;

  struct Filter {
    double b0, b1, b2, a1, a2, last1 = 0, last2 = 0;
    double hear(double x) {
      const double y = b0 * x + last1;
      last1 = b1 * x - a1 * y + last2;
      last2 = b2 * x - a2 * y;
      return y;
    }
  };
  struct Ear {
    Filter head = shelf(), floor = highPass();
    double hear(double x) { return floor.hear(head.hear(x)); }
  };
  static double turn(double frequency) { return std::tan(std::numbers::pi * frequency / samplesPerSecond); }
  static Filter shelf() {  // +4 dB above 1.7 kHz
    const double k = turn(1681.97), q = k / 0.70718, high = std::pow(10, 4.0 / 20), middle = std::sqrt(high);
    const double all = 1 + q + k * k;
    return {(high + middle * q + k * k) / all, 2 * (k * k - high) / all, (high - middle * q + k * k) / all,
            2 * (k * k - 1) / all, (1 - q + k * k) / all};
  }
  static Filter highPass() {
    const double k = turn(38.1355), q = k / 0.50033, all = 1 + q + k * k;
    return {1, -2, 1, 2 * (k * k - 1) / all, (1 - q + k * k) / all};
  }
  double average(double least) const {
    double power = 0;
    int heard = 0;
    for (const double each : tenths)
      if (decibels(each) > least) power += each, ++heard;
    return decibels(heard > 0 ? power / heard : 0);
  }

  Ear ears[2];
  double sum = 0;
  int count = 0;
  std::vector<double> tenths;  // mean power of each tenth of a second
};

}  // namespace bench
