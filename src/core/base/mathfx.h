// Numbers that must come out the same when a battle is replayed, the checksum of the data tables, and curves for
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
  // The battle's random numbers: each draw changes all later ones, so only recorded steps of a battle may draw.
  // Everything else takes the engine's.
  static inline std::int64_t seed = 10001;
  static void setSeed(std::int64_t s) { seed = s; }
  static void setSeed(std::string_view seedStr);
  static float random();               // from 0 up to but without 1
  static int Range(int min, int max);  // up to but without max
  static float Range(float min, float max);

  // With the engine's numbers.
  template <class List>
  static void Shuffle(List& list) {
    for (std::size_t i = 0; i < list.size(); ++i)
      std::swap(list[i], list[std::size_t(engine::randomInt(0, int(list.size())))]);
  }

  // The checksums of the tables that were loaded, one behind the other; every battle reports them.
  static inline std::string DATA_CRC;
  static std::uint32_t Get(std::string_view byteStream);  // CRC-32

  static engine::Vec3 Shake(engine::Vec3 force_, float shakeValue_, float balance_);
  static engine::Vec3 DampingShake(engine::Vec3 force_, float shakeValue_, float dampingValue_, float balance_);
  static float Bound(float freqPerSec, float elaspedTime, float dampingValue, float force);
  static float Parabola(float elaspedTime, float dampingValue, float force);
  static float Distance(float start, float end);
  static float Lerp(float start, float end, float value);  // goes on beyond 0 and 1
  static float easeOutExpo(float start, float end, float value);
  static int ROUND(float f);  // -1.5 gives -1: half a unit goes up before the rest is cut off
};
