/*
 * Draws random numbers from one shared seed and computes curves from their arguments alone.
 * `random` replaces the seed at each draw and both `Range` functions call it once, so the same
 * seed gives the same numbers only if the draws come in the same order.
 */
#include "core/base/mathfx.h"

#include <cmath>

#include "engine/base/bytes.h"
#include "engine/base/utf16.h"

using namespace engine;

// Sums wrap around at 32 and 64 bits; replays of recorded battles depend on it.
void Mathfx::setSeed(std::string_view seedStr) {
  std::uint64_t sum = 0;
  int place = 0;
  // Each UTF-16 unit is shifted left by its position, modulo 32: "ab" gives 97 + (98 << 1) = 293.
  // A unit shifted into the top bit becomes a negative addend through the 32-bit cast.
  for (const char16_t unit : toUtf16(seedStr))
    sum += std::uint64_t(std::int32_t(std::uint32_t(unit) << (place++ % 32)));
  setSeed(std::int64_t(sum));
}

float Mathfx::random() {
  constexpr std::int64_t modulus = 2'796'203;
  // The product is unsigned because signed overflow would be undefined. From the seed 10001 the
  // next one is 1250130, and the result is about 0.447.
  seed = std::int64_t(std::uint64_t(seed) * 125 + 5) % modulus;
  return float(seed) / float(modulus);
}

int Mathfx::Range(int min, int max) {
  // Even if `min` equals `max`, a number is drawn, so later draws shift. With the first draw from
  // seed 10001, a range from 0 to 10 gives 4.
  const float span = float(int(std::uint32_t(max) - std::uint32_t(min)));
  return int(std::uint32_t(truncated(span * random())) + std::uint32_t(min));
}

float Mathfx::Range(float min, float max) {
  const float span = max - min;
  return span * random() + min;
}

std::uint32_t Mathfx::Get(std::string_view byteStream) { return crc32(byteStream); }

Vec3 Mathfx::Shake(Vec3 force_, float shakeValue_, float balance_) { return force_ * std::sin(shakeValue_) * balance_; }

Vec3 Mathfx::DampingShake(Vec3 force_, float shakeValue_, float dampingValue_, float balance_) {
  return force_ * std::sin(shakeValue_) * std::pow(dampingValue_, shakeValue_) * balance_;
}

float Mathfx::Bound(float freqPerSec, float elaspedTime, float dampingValue, float force) {
  // The result is 0 at time 0 and, with positive damping, settles at `-force`. The absolute value
  // makes two bounces per cycle.
  const float wave = std::abs(std::cos(freqPerSec * elaspedTime * 2 * pi));
  return wave * force / std::exp(elaspedTime * dampingValue) - force;
}

float Mathfx::Parabola(float elaspedTime, float dampingValue, float force) {
  return std::abs(std::sin(elaspedTime * pi)) * force - std::exp(elaspedTime * dampingValue);
}

float Mathfx::Distance(float start, float end) { return std::abs(start - end); }
float Mathfx::Lerp(float start, float end, float value) { return (1 - value) * start + value * end; }
float Mathfx::easeOutExpo(float start, float end, float value) {
  // At 1 the end isn't quite reached: from 0 to 100 gives about 99.9.
  return (end - start) * (1 - std::pow(2.f, -10 * value)) + start;
}
int Mathfx::ROUND(float f) { return truncated(f + 0.5f); }
