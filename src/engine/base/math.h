// Vectors, rotations, colours and rectangles. Left-handed: x right, y up, z forward; yaw 90 faces +x. All in single
// precision, so that a battle has the same results on every machine.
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
// Scales to length 1; the zero vector stays zero.
template <class Vector>
Vector normalized(Vector v) {
  const float l = length(v);
  return l > 1e-20f ? v / l : Vector(0);
}
inline float dot(Vec3 a, Vec3 b) { return a.x * b.x + a.y * b.y + a.z * b.z; }
inline Vec3 cross(Vec3 a, Vec3 b) { return {a.y * b.z - a.z * b.y, a.z * b.x - a.x * b.z, a.x * b.y - a.y * b.x}; }
inline float distance(Vec3 a, Vec3 b) { return length(a - b); }
inline float distance(Vec2 a, Vec2 b) { return length(a - b); }
// In degrees, 0 to 180; 0 if either vector is zero.
float angleBetween(Vec3 a, Vec3 b);
// Whether the points are less than 1e-5 apart.
bool nearlyEqual(Vec3 a, Vec3 b);

inline float clamp01(float t) { return t > 0 ? (t < 1 ? t : 1) : 0; }
// All interpolations clamp t to 0..1.
inline float lerp(float a, float b, float t) { return a + (b - a) * clamp01(t); }
inline Vec2 lerp(Vec2 a, Vec2 b, float t) { return a + (b - a) * clamp01(t); }
inline Vec3 lerp(Vec3 a, Vec3 b, float t) { return a + (b - a) * clamp01(t); }
// Rounds toward zero and clamps to the range of int; 0 for NaN.
int truncated(float value);

// Only for rotations, which have unit length.
inline Quat inverse(Quat rotation) { return {rotation.w, -rotation.x, -rotation.y, -rotation.z}; }
// In degrees. Rotates about z first, then x, then y (yaw).
Quat fromEuler(Vec3 degrees);
inline Quat fromEuler(float x, float y, float z) { return fromEuler(Vec3(x, y, z)); }
// In degrees, each angle from 0 to 360.
Vec3 toEuler(Quat rotation);
Quat aboutAxis(Vec3 direction, float degrees);
// The rotation, without roll, that faces `direction`; `otherwise` if that is zero.
Quat lookAlong(Vec3 direction, Quat otherwise = noRotation);
Quat slerp(Quat a, Quat b, float t);
// Normalised linear interpolation along the shorter way.
Quat nlerp(Quat a, Quat b, float t);

struct Color {
  float r = 1, g = 1, b = 1, a = 1;

  constexpr bool operator==(const Color&) const = default;
  constexpr Color withAlpha(float alpha) const { return {r, g, b, alpha}; }

  // Reads "#RGB", "#RGBA", "#RRGGBB", "#RRGGBBAA" or a colour name such as "cyan"; nullopt for any other text.
  static std::optional<Color> parse(std::string_view text);
  // As "RRGGBB" and "RRGGBBAA".
  std::string toHex() const;
  std::string toHexWithAlpha() const;

  // `hex` is 0xRRGGBB.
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

// Axis-aligned box in the world.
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
  // Returns the distance to the plane through `point`; nullopt if the ray is parallel to the plane or points away from
  // it.
  std::optional<float> hitPlane(Vec3 point, Vec3 normal) const;
};

}  // namespace engine
