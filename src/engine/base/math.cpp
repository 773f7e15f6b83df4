/*
 * Implements the rotations, colours and geometric tests that are too long for the header. Angles
 * come in and go out in degrees and are radians only around the trigonometric functions. fromEuler
 * sets the order and signs of the three angles; toEuler and lookAlong are built on it, so a change
 * there must be matched in both.
 */
#include "engine/base/math.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <limits>
#include <utility>

#include "engine/base/text.h"

namespace engine {

namespace {

constexpr float toRadians = pi / 180;
constexpr float toDegrees = 180 / pi;

// fmod keeps the sign, so -90 stays -90 and becomes 270 here. A tiny negative angle can round up
// to 360 itself.
float withinCircle(float degrees) {
  const float rest = std::fmod(degrees, 360.f);
  return rest < 0 ? rest + 360 : rest;
}

// Values are 0xRRGGBBAA, unlike the 0xRRGGBB of Color::rgb. Names must be in lower case, since
// parse lowers its text before comparing.
constexpr std::array<std::pair<std::string_view, std::uint32_t>, 16> colorNames{{
    {"white", 0xFFFFFFFF},
    {"black", 0x000000FF},
    {"red", 0xFF0000FF},
    {"green", 0x008000FF},
    {"blue", 0x0000FFFF},
    {"cyan", 0x00FFFFFF},
    {"aqua", 0x00FFFFFF},
    {"yellow", 0xFFFF00FF},
    {"magenta", 0xFF00FFFF},
    {"lime", 0x00FF00FF},
    {"grey", 0x808080FF},
    {"gray", 0x808080FF},
    {"orange", 0xFFA500FF},
    {"purple", 0x800080FF},
    {"brown", 0xA52A2AFF},
    {"clear", 0x00000000},
}};

std::string hexOf(Color c, bool alpha) {
  // Clamping keeps the digit indices in range: 0.5 gives 127.5, rounded to 128 and written as
  // "80", and 1.7 gives "FF".
  const auto byte = [](float v) { return int(std::lround(clamp01(v) * 255)); };
  constexpr char digits[] = "0123456789ABCDEF";
  std::string text;
  for (float v : {c.r, c.g, c.b, c.a}) {
    if (!alpha && text.size() == 6) break;
    text += digits[byte(v) >> 4];
    text += digits[byte(v) & 15];
  }
  return text;
}

}  // namespace

float angleBetween(Vec3 a, Vec3 b) {
  const float lengths = std::sqrt(lengthSquared(a) * lengthSquared(b));
  if (lengths < 1e-15f) return 0;
  // Rounding can push the quotient slightly past 1, for which acos would return NaN.
  return std::acos(std::clamp(dot(a, b) / lengths, -1.f, 1.f)) * toDegrees;
}

bool nearlyEqual(Vec3 a, Vec3 b) { return lengthSquared(a - b) < 1e-10f; }

int truncated(float value) {
  if (std::isnan(value)) return 0;
  // Converting a float outside the range of int is undefined. The limit is 2^31, because a float
  // can't hold 2^31 - 1.
  if (value >= 2147483648.f) return std::numeric_limits<int>::max();
  if (value <= -2147483648.f) return std::numeric_limits<int>::min();
  return int(value);
}

Quat fromEuler(Vec3 degrees) {
  return aboutAxis(axis::up, degrees.y) * aboutAxis(axis::right, degrees.x) * aboutAxis(axis::forward, degrees.z);
}

Vec3 toEuler(Quat q) {
  // The rotated `forward` gives yaw and pitch; the remaining rotation is the roll.
  const Vec3 ahead = q * axis::forward;
  // A positive pitch turns `forward` downward, hence the minus: at pitch 90, ahead.y is -1.
  const float pitch = std::asin(std::clamp(-ahead.y, -1.f, 1.f)) * toDegrees;
  // When facing straight up or down, ahead.x and ahead.z are almost 0 and give no yaw. Yaw and
  // roll then turn about the same line, so the rotated `right` supplies both together as yaw.
  const bool straight = std::abs(ahead.y) > 0.999999f;
  const Vec3 side = q * axis::right;
  const float yaw = straight ? std::atan2(-side.z, side.x) * toDegrees : std::atan2(ahead.x, ahead.z) * toDegrees;
  const Quat rest = inverse(fromEuler(pitch, yaw, 0)) * q;
  // What remains is a turn about z, whose quaternion holds half the angle: for roll 40, z is sin
  // 20 and w is cos 20.
  const float roll = 2 * std::atan2(rest.z, rest.w) * toDegrees;
  return {withinCircle(pitch), withinCircle(yaw), withinCircle(roll)};
}

// `direction` needn't have length 1, but must not be zero, or the result has only w and is no
// rotation in general.
Quat aboutAxis(Vec3 direction, float degrees) {
  const Vec3 unit = normalized(direction);
  const float half = degrees * toRadians / 2;
  const float s = std::sin(half);
  return {std::cos(half), unit.x * s, unit.y * s, unit.z * s};
}

Quat lookAlong(Vec3 direction, Quat otherwise) {
  const Vec3 d = normalized(direction);
  if (d == Vec3(0)) return otherwise;
  const float pitch = -std::asin(std::clamp(d.y, -1.f, 1.f)) * toDegrees;
  // Facing (1, 0, 0) gives pitch 0 and yaw 90. Straight up gives pitch -90, and yaw 0 from
  // atan2(0, 0).
  return fromEuler(pitch, std::atan2(d.x, d.z) * toDegrees, 0);
}

Quat slerp(Quat a, Quat b, float t) {
  t = clamp01(t);
  float cosine = a.w * b.w + a.x * b.x + a.y * b.y + a.z * b.z;
  // A quaternion and its negative are the same rotation; flipping one makes the blend take the
  // shorter way.
  if (cosine < 0) {
    b = -b;
    cosine = -cosine;
  }
  // For nearly equal rotations sin(angle) approaches 0, and the division below would lose its
  // precision.
  if (cosine > 0.9995f) return nlerp(a, b, t);
  const float angle = std::acos(cosine);
  return (a * std::sin((1 - t) * angle) + b * std::sin(t * angle)) / std::sin(angle);
}

Quat nlerp(Quat a, Quat b, float t) {
  t = clamp01(t);
  if (a.w * b.w + a.x * b.x + a.y * b.y + a.z * b.z < 0) b = -b;
  const Quat q = a * (1 - t) + b * t;
  // After the flip the two are at most at right angles, so for unit quaternions the length is at
  // least about 0.7, never 0.
  return q / std::sqrt(q.w * q.w + q.x * q.x + q.y * q.y + q.z * q.z);
}

std::optional<Color> Color::parse(std::string_view text) {
  if (text.empty()) return {};
  if (text[0] != '#') {
    const std::string name = lowerCase(text);
    for (const auto& [known, value] : colorNames)
      if (known == name) return rgb(value >> 8, float(value & 255) / 255);
    return {};
  }
  text.remove_prefix(1);
  const bool brief = text.size() == 3 || text.size() == 4;
  if (!brief && text.size() != 6 && text.size() != 8) return {};
  // Alpha stays 1 if the text has only three channels.
  std::array<float, 4> parts{0, 0, 0, 1};
  const std::size_t digits = brief ? 1 : 2;
  for (std::size_t i = 0; i * digits < text.size(); ++i) {
    const int high = hexDigit(text[i * digits]);
    // In the brief form this is the same digit as `high`: "#F80" reads as FF, 88, 00, that is 255,
    // 136 and 0.
    const int low = hexDigit(text[i * digits + digits - 1]);
    if (high < 0 || low < 0) return {};
    parts[i] = float(high * 16 + low) / 255;
  }
  return Color{parts[0], parts[1], parts[2], parts[3]};
}

std::string Color::toHex() const { return hexOf(*this, false); }
std::string Color::toHexWithAlpha() const { return hexOf(*this, true); }

Color lerp(Color a, Color b, float t) {
  t = clamp01(t);
  return {a.r + (b.r - a.r) * t, a.g + (b.g - a.g) * t, a.b + (b.b - a.b) * t, a.a + (b.a - a.a) * t};
}

Color operator*(Color a, Color b) { return {a.r * b.r, a.g * b.g, a.b * b.b, a.a * b.a}; }

Rect intersection(Rect a, Rect b) {
  const float x = std::max(a.x, b.x), y = std::max(a.y, b.y);
  // Rectangles that don't overlap give a width or height of 0 instead of a negative one.
  return {x, y, std::max(0.f, std::min(a.right(), b.right()) - x), std::max(0.f, std::min(a.top(), b.top()) - y)};
}

// Extents must not be negative, since std::clamp needs low <= high.
Vec3 Bounds::closestPoint(Vec3 p) const {
  const Vec3 low = min(), high = max();
  return {std::clamp(p.x, low.x, high.x), std::clamp(p.y, low.y, high.y), std::clamp(p.z, low.z, high.z)};
}

// Clamping leaves a point unchanged only if it is inside or on the border, so the border counts as
// inside.
bool Bounds::contains(Vec3 p) const { return closestPoint(p) == p; }

std::optional<float> Ray::hitPlane(Vec3 point, Vec3 normal) const {
  const float slope = dot(direction, normal);
  if (std::abs(slope) < 1e-8f) return {};
  const float distance = dot(point - origin, normal) / slope;
  if (distance < 0) return {};
  // Measured in lengths of `direction`: from height 10 along (0, -2, 0), the ground at 0 is at 5,
  // which fits `at`.
  return distance;
}

}  // namespace engine
