// The server's random numbers. Those of the engine belong to the client's thread.
#pragma once

#include <random>
#include <vector>

class Dice {
 public:
  explicit Dice(std::uint64_t seed = std::random_device()()) : numbers_(seed) {}

  int between(int least, int most) { return least + int(numbers_() % std::uint64_t(most - least + 1)); }
  bool chance(int percent) { return between(1, 100) <= percent; }
  double fraction() { return double(numbers_() >> 11) * 0x1p-53; }  // from 0 to below 1
  // Returns one of the ids at random; 0 if there are none.
  int oneOf(const std::vector<int>& ids) { return ids.empty() ? 0 : ids[std::size_t(between(0, int(ids.size()) - 1))]; }

 private:
  std::mt19937_64 numbers_;
};
