#include "engine/physics/solid.h"

#include <algorithm>
#include <cmath>
#include <limits>

namespace engine {

namespace {

constexpr float never = std::numeric_limits<float>::infinity();

// A direction that leads into a surface less than this slides along it.
constexpr float grazing = 1e-4f;
// Tolerance for rounding errors: a ray that comes this near to a box without a skin hits it.
constexpr float touching = 1e-4f;

// One axis of a moving point and a box: the point is beside the box before `in` and after `out`.
struct Passage {
  float in, out;
};

Passage passage(float at, float speed, float half) {
  const float a = (-half - at) / speed, b = (half - at) / speed;
  return {std::min(a, b), std::max(a, b)};
}

Vec3 level(Vec3 v) { return {v.x, 0, v.z}; }

// When a moving point enters and leaves an upright tube round the origin; nullopt if it passes by.
std::optional<Passage> tubePassage(Vec3 at, Vec3 direction, float radius) {
  const float speed = lengthSquared(level(direction)), outside = lengthSquared(level(at)) - radius * radius;
  if (speed < grazing * grazing) return outside <= 0 ? std::optional(Passage{-never, never}) : std::nullopt;
  const float nearest = -dot(level(at), direction) / speed, squared = nearest * nearest - outside / speed;
  if (squared < 0) return {};
  return Passage{nearest - std::sqrt(squared), nearest + std::sqrt(squared)};
}

// When a moving point first enters an upright cylinder round the origin.
std::optional<float> firstInCylinder(Vec3 at, Vec3 direction, Vec3 half, float length) {
  const std::optional<Passage> tube = tubePassage(at, direction, half.x);
  const bool rises = std::abs(direction.y) > 1e-7f;
  if (!tube || (!rises && std::abs(at.y) > half.y)) return {};
  const Passage height = rises ? passage(at.y, direction.y, half.y) : Passage{-never, never};
  const float in = std::max({tube->in, height.in, 0.f});
  return in <= std::min({tube->out, height.out, length}) ? std::optional(in) : std::nullopt;
}

// When a moving point first comes within `reach` of a box around the origin. Its squared distance first falls, then
// rises, and is a parabola between any two successive moments at which it passes one of the box's six planes.
std::optional<float> firstWithin(Vec3 at, Vec3 direction, Vec3 half, float reach, float length) {
  std::array<Passage, 3> passages;
  float still = 0;  // squared distance along axes without motion
  for (int i = 0; i < 3; ++i) {
    const bool moves = std::abs(direction[i]) > 1e-7f;
    passages[std::size_t(i)] = moves ? passage(at[i], direction[i], half[i]) : Passage{-never, never};
    const float beside = moves ? 0 : std::max(std::abs(at[i]) - half[i], 0.f);
    still += beside * beside;
  }
  for (float from = 0; from <= length;) {
    float until = never, weight = 0, weighted = 0;
    std::array<float, 3> slopes{}, roots{};
    for (std::size_t i = 0; i < 3; ++i) {
      const auto [in, out] = passages[i];
      if (from < in) until = std::min(until, in);
      if (from < out) until = std::min(until, out);
      if (from >= in && from < out) continue;
      slopes[i] = direction[int(i)] * direction[int(i)];
      roots[i] = from < in ? in : out;
      weight += slopes[i];
      weighted += slopes[i] * roots[i];
    }
    const float least = weight > 0 ? weighted / weight : from;
    float squared = still;
    for (std::size_t i = 0; i < 3; ++i) squared += slopes[i] * (least - roots[i]) * (least - roots[i]);
    if (squared <= std::max(reach * reach, touching * touching)) {
      const float chord = weight > 0 ? std::sqrt(std::max(reach * reach - squared, 0.f) / weight) : 0;
      if (least + chord < from) return {};  // the point has started beyond `reach` and moves away
      const float hit = std::max(least - chord, from);
      if (hit > length) return {};
      if (hit < until) return hit;
    } else if (least < until) {
      return {};
    }
    from = until;
  }
  return {};
}

}  // namespace

Solid::Gap Solid::gapFrom(Vec3 point) const {
  const Vec3 local = toLocal(point - center);
  const Vec3 outside = local - clamped(local);
  if (const float d = length(outside); d > 0) return {d - radius, toWorld(outside / d)};
  if (const float toWall = half.x - length(level(local)); round && toWall < half.y - std::abs(local.y))
    return {toWall, toWall < half.x ? -toWorld(normalized(level(local))) : axes[0]};
  int nearest = 0;
  for (int i = 1; i < 3; ++i)
    if (half[i] - std::abs(local[i]) < half[nearest] - std::abs(local[nearest])) nearest = i;
  const Vec3 face = axes[std::size_t(nearest)] * (local[nearest] < 0 ? -1.f : 1.f);
  const float depth = half[nearest] - std::abs(local[nearest]);
  return hollow ? Gap{depth, -face} : Gap{-depth - radius, face};
}

Vec3 Solid::closestPoint(Vec3 point) const {
  const Gap gap = gapFrom(point);
  return gap.distance > 0 ? point - gap.away * gap.distance : point;
}

std::optional<float> Solid::cast(Vec3 origin, float sphereRadius, Vec3 direction, float length) const {
  const Vec3 at = toLocal(origin - center), along = toLocal(direction);
  if (!isWithinRoom(at))
    return round ? firstInCylinder(at, along, half + sphereRadius, length)
                 : firstWithin(at, along, half, radius + sphereRadius, length);
  if (gapFrom(origin).distance <= sphereRadius) return 0;
  const std::optional<Stop> wall = wallAhead(at, sphereRadius, along, length);
  return wall ? std::optional(wall->distance) : std::nullopt;
}

std::optional<Solid::Stop> Solid::stop(Vec3 origin, float sphereRadius, Vec3 direction, float length) const {
  const Vec3 at = toLocal(origin - center);
  if (isWithinRoom(at)) return wallAhead(at, sphereRadius, toLocal(direction), length);
  const std::optional<float> hit = cast(origin, sphereRadius, direction, length);
  if (!hit) return {};
  const Vec3 away = gapFrom(origin + direction * *hit).away;
  if (dot(direction, away) > -grazing) return {};
  return Stop{*hit, away};
}

// Returns the first wall that a sphere within the room moves into; nullopt if there is none.
std::optional<Solid::Stop> Solid::wallAhead(Vec3 at, float sphereRadius, Vec3 along, float length) const {
  std::optional<Stop> first = round ? roundWallAhead(at, sphereRadius, along, length) : std::nullopt;
  for (int i = 0; i < 3; ++i) {
    if (std::abs(along[i]) < grazing || (round && i != 1)) continue;
    const float side = along[i] < 0 ? -1.f : 1.f;
    const float distance = std::max(half[i] - sphereRadius - at[i] * side, 0.f) / std::abs(along[i]);
    if (distance > length || (first && first->distance <= distance)) continue;
    first = Stop{distance, axes[std::size_t(i)] * -side};
  }
  return first;
}

std::optional<Solid::Stop> Solid::roundWallAhead(Vec3 at, float sphereRadius, Vec3 along, float length) const {
  const Vec3 end = level(at + along * length);
  const float room = std::max(half.x - sphereRadius, engine::length(level(at)));
  if (lengthSquared(end) <= room * room || lengthSquared(level(along)) < grazing * grazing) return {};
  const std::optional<Passage> tube = tubePassage(at, along, room);
  // Uses the wall's direction at the end of the way, so that what slides along it stays within the curve.
  return Stop{tube ? std::clamp(tube->out, 0.f, length) : 0, -toWorld(normalized(end))};
}

bool Solid::touches(const Solid& other, float margin) const {
  if (surrounds(other, margin) || other.surrounds(*this, margin)) return false;
  // Goes back and forth between the boxes, each time to the nearest point, until what is left is their distance.
  const float reach = radius + other.radius + margin;
  Vec3 here = center;
  for (int i = 0; i < 16; ++i) {
    const Vec3 there = other.nearestInBox(here);
    if (lengthSquared(there - here) <= reach * reach) return true;
    const Vec3 back = nearestInBox(there);
    if (lengthSquared(back - here) < 1e-10f) return false;
    here = back;
  }
  return false;
}

Bounds Solid::bounds() const {
  return {center, glm::abs(axes[0]) * half.x + glm::abs(axes[1]) * half.y + glm::abs(axes[2]) * half.z + Vec3(radius)};
}

Solid Solid::grownBy(float halfLine) const {
  Solid grown = *this;
  const Vec3 line = glm::abs(toLocal(axis::up * halfLine));
  grown.half = hollow ? glm::max(half - line, Vec3(0)) : half + line;
  return grown;
}

Vec3 Solid::clamped(Vec3 local) const {
  if (const float out = round ? length(level(local)) : 0; out > half.x) local *= Vec3(half.x / out, 1, half.x / out);
  return glm::clamp(local, -half, half);
}

Vec3 Solid::nearestInBox(Vec3 point) const { return center + toWorld(clamped(toLocal(point - center))); }

bool Solid::surrounds(const Solid& other, float margin) const {
  if (!hollow) return false;
  const Vec3 at = glm::abs(toLocal(other.center - center));
  Vec3 reach = Vec3(other.radius + margin);
  for (int i = 0; i < 3; ++i) reach += glm::abs(toLocal(other.axes[std::size_t(i)])) * other.half[i];
  if (!glm::all(glm::lessThan(at + reach, half))) return false;
  const float skin = other.radius + margin;
  return !round || length(level(at + reach - skin)) + skin < half.x;
}

}  // namespace engine
