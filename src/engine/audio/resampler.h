#pragma once

#include <cstdint>
#include <vector>

namespace engine {

// Brings sound from one rate to another: a new sample is what the curve through the old ones is at its moment.
class Resampler {
 public:
  // In samples a second.
  Resampler(int from, int to);

  // Left and right in turn. Gives those new samples that depend on no later old ones.
  std::vector<float> next(const std::vector<float>& samples);

 private:
  int reach_;                  // old samples on each side that a new one depends on
  int phases_, step_;          // a new one comes after `step_` of so many parts of the time between two old ones
  std::vector<float> shares_;  // of the old ones around it, for each phase; twice, for two ears
  std::vector<float> old_;
  std::size_t next_ = 0;  // the first old sample that the next new one depends on
  int phase_ = 0;
};

}  // namespace engine
