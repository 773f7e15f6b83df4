// The random numbers of a battle, which must be the same in its replay, the checksum of the data tables, and curves for
// cameras and effects.
#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <utility>

#include "engine/base/math.h"
#include "engine/base/random.h"

class Mathfx {
 public:
  // Random numbers of the battle. Each draw changes all later ones, so only code that a replay repeats may use them.
  // All other code uses engine/base/random.h.
  static inline std::int64_t seed = 10001;
  static void setSeed(std::int64_t s) { seed = s; }
  static void setSeed(std::string_view seedStr);
  // Some long seed texts make the seed negative. Then -1 < random() <= 0, and Range() returns `min` or less.
  static float random();               // 0 <= result < 1
  static int Range(int min, int max);  // min <= result < max
  static float Range(float min, float max);

  // Uses the engine's random numbers.
  template <class List>
  static void Shuffle(List& list) {
    for (std::size_t i = 0; i < list.size(); ++i)
      std::swap(list[i], list[std::size_t(engine::randomInt(0, int(list.size())))]);
  }

  // Concatenated checksums of the tables with `TableRules::checksum`; every battle reports them to the server.
  static inline std::string DATA_CRC;
  static std::uint32_t Get(std::string_view byteStream);  // CRC-32

  static engine::Vec3 Shake(engine::Vec3 force_, float shakeValue_, float balance_);
  static engine::Vec3 DampingShake(engine::Vec3 force_, float shakeValue_, float dampingValue_, float balance_);
  static float Bound(float freqPerSec, float elaspedTime, float dampingValue, float force);
  static float Parabola(float elaspedTime, float dampingValue, float force);
  static float Distance(float start, float end);
  static float Lerp(float start, float end, float value);  // extrapolates outside of 0 to 1
  static float easeOutExpo(float start, float end, float value);
  static int ROUND(float f);  // rounds half up, but -1.7 gives -1, because `f + 0.5f` is truncated
};
