// Vectors, rotations, colours and rectangles. Left-handed: x right, y up, z forward; yaw 90 faces +x.
// All single precision, so that a battle gives the same figures on every machine.
#pragma once

#include <glm/ext/quaternion_float.hpp>
#include <glm/mat4x4.hpp>
#include <glm/vec2.hpp>
#include <glm/vec3.hpp>
#include <glm/vec4.hpp>

#include <cmath>
#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

namespace engine {

using Vec2 = glm::vec2;
using Vec3 = glm::vec3;
using Vec4 = glm::vec4;
using Quat = glm::quat;
using Mat4 = glm::mat4;

inline constexpr float pi = 3.14159265358979f;
inline constexpr Quat noRotation{1, 0, 0, 0};  // w, x, y, z

namespace axis {
inline constexpr Vec3 up{0, 1, 0};
inline constexpr Vec3 right{1, 0, 0};
inline constexpr Vec3 forward{0, 0, 1};
}  // namespace axis

inline float lengthSquared(Vec2 v) { return v.x * v.x + v.y * v.y; }
inline float lengthSquared(Vec3 v) { return v.x * v.x + v.y * v.y + v.z * v.z; }
inline float length(Vec2 v) { return std::sqrt(lengthSquared(v)); }
inline float length(Vec3 v) { return std::sqrt(lengthSquared(v)); }
// The zero vector stays zero.
template <class Vector>
Vector normalized(Vector v) {
  const float l = length(v);
  return l > 1e-20f ? v / l : Vector(0);
}
inline float dot(Vec3 a, Vec3 b) { return a.x * b.x + a.y * b.y + a.z * b.z; }
inline Vec3 cross(Vec3 a, Vec3 b) { return {a.y * b.z - a.z * b.y, a.z * b.x - a.x * b.z, a.x * b.y - a.y * b.x}; }
inline float distance(Vec3 a, Vec3 b) { return length(a - b); }
inline float distance(Vec2 a, Vec2 b) { return length(a - b); }
// Unsigned, in degrees; 0 when either vector is zero.
float angleBetween(Vec3 a, Vec3 b);
// Equal within a distance of 1e-5.
bool nearlyEqual(Vec3 a, Vec3 b);

inline float clamp01(float t) { return t > 0 ? (t < 1 ? t : 1) : 0; }
// All blends hold t within 0..1.
inline float lerp(float a, float b, float t) { return a + (b - a) * clamp01(t); }
inline Vec2 lerp(Vec2 a, Vec2 b, float t) { return a + (b - a) * clamp01(t); }
inline Vec3 lerp(Vec3 a, Vec3 b, float t) { return a + (b - a) * clamp01(t); }
// Toward zero, and held within the range of int; not-a-number gives 0.
int truncated(float value);

// Of a rotation, that is, of unit length.
inline Quat inverse(Quat rotation) { return {rotation.w, -rotation.x, -rotation.y, -rotation.z}; }
// Degrees. Turns about z first, then x, then y (yaw).
Quat fromEuler(Vec3 degrees);
inline Quat fromEuler(float x, float y, float z) { return fromEuler(Vec3(x, y, z)); }
// Degrees within 0..360.
Vec3 toEuler(Quat rotation);
Quat aboutAxis(Vec3 direction, float degrees);
// A zero direction gives `otherwise`.
Quat lookAlong(Vec3 direction, Quat otherwise = noRotation);
Quat slerp(Quat a, Quat b, float t);
// The normalised linear blend along the shorter way.
Quat nlerp(Quat a, Quat b, float t);

struct Color {
  float r = 1, g = 1, b = 1, a = 1;

  constexpr bool operator==(const Color&) const = default;
  constexpr Color withAlpha(float alpha) const { return {r, g, b, alpha}; }

  // "#RGB", "#RGBA", "#RRGGBB", "#RRGGBBAA" or a colour name such as "cyan"; none for any other text.
  static std::optional<Color> parse(std::string_view text);
  // "RRGGBB" and "RRGGBBAA".
  std::string toHex() const;
  std::string toHexWithAlpha() const;

  // 0xRRGGBB.
  static constexpr Color rgb(std::uint32_t hex, float alpha = 1) {
    return {float(hex >> 16 & 255) / 255, float(hex >> 8 & 255) / 255, float(hex & 255) / 255, alpha};
  }
};
Color lerp(Color a, Color b, float t);
Color operator*(Color a, Color b);

// A rectangle in interface units or pixels; `y` is the edge with the smaller value.
struct Rect {
  float x = 0, y = 0, width = 0, height = 0;

  constexpr bool operator==(const Rect&) const = default;
  constexpr float right() const { return x + width; }
  constexpr float top() const { return y + height; }
  constexpr Vec2 center() const { return {x + width / 2, y + height / 2}; }
  constexpr bool contains(Vec2 p) const { return p.x >= x && p.x < right() && p.y >= y && p.y < top(); }
};
Rect intersection(Rect a, Rect b);

// An upright box in the world.
struct Bounds {
  Vec3 center{0}, extents{0};

  Vec3 size() const { return extents * 2.f; }
  Vec3 min() const { return center - extents; }
  Vec3 max() const { return center + extents; }
  Vec3 closestPoint(Vec3 p) const;
  bool contains(Vec3 p) const;
};

struct Ray {
  Vec3 origin{0}, direction{0, 0, 1};

  Vec3 at(float distance) const { return origin + direction * distance; }
  // Distance to the plane through `point`, or none when the ray runs beside or away from it.
  std::optional<float> hitPlane(Vec3 point, Vec3 normal) const;
};

}  // namespace engine
