#include "engine/draw/raster.h"

#include "engine/draw/lanes.h"

#include <algorithm>
#include <cmath>
#include <utility>

namespace engine {

namespace {

// Polygons are cut this far outside the picture, in pixels, so that screen positions stay exact.
constexpr float margin = 1024;

using Ints = std::int32_t __attribute__((vector_size(16)));

// The first pixel whose centre lies at or beyond an edge.
int firstBeyond(float edge) {
  const float position = edge - 0.5f;
  const int whole = int(position);
  return whole + (float(whole) < position);
}

// Channels as the pixels hold them, 0..255 with 16 binary places.
Ints fixed(Ink ink, float offset) {
  constexpr float most = 1 << 30;  // the slope across a sliver may be anything
  const Vec4 value = glm::clamp(ink * (255.f * 65536) + offset, -most, most);
  return Ints{std::int32_t(value.b), std::int32_t(value.g), std::int32_t(value.r), std::int32_t(value.a)};
}

[[gnu::always_inline]] inline void shadeStretch(lanes::Stretch stretch, Ints ink, Ints inkStep) {
  using lanes::Pixels;
  for (int at = 0; at < stretch.length; at += lanes::count) {
    const lanes::Ints shown = stretch.inSight(at);
    if (!lanes::any(shown)) continue;
    Pixels laid{};
#pragma GCC unroll 4
    for (int channel = 0; channel < 4; ++channel)
      laid |= ((Pixel(ink[channel]) + Pixels(lanes::numbers + at) * Pixel(inkStep[channel])) >> 16 & 255)
              << 8 * channel;
    stretch.put(at, laid, shown);
  }
}

[[gnu::target_clones("default", "avx2")]] void shade(const lanes::Stretch& stretch, Ints ink, Ints inkStep) {
  shadeStretch(stretch, ink, inkStep);
}

}  // namespace

void Raster::begin(Bitmap& target, Rect area) {
  pixels_ = target.edit().data();
  width_ = target.width();
  height_ = target.height();
  const auto within = [](float edge, int size) { return std::clamp(firstBeyond(edge), 0, size); };
  columns_ = {within(area.x, width_), within(area.right(), width_)};
  rows_ = {within(area.y, height_), within(area.top(), height_)};
  const auto count = std::size_t(std::max(rows_.end - rows_.begin, 0));
  depths_.resize(std::max(depths_.size(), count * std::size_t(width_)));
  isDepthClear_.assign(count, false);
  spans_.assign(std::size_t(height_), {});
}

// A row is cleared when it is first asked for: a camera that lays a little over another's picture needs few.
float* Raster::depths(int y) {
  const int number = y - rows_.begin;
  float* const row = depths_.data() + std::ptrdiff_t(number) * width_;
  if (!std::exchange(isDepthClear_[std::size_t(number)], true))
    std::fill(row + columns_.begin, row + columns_.end, 0.f);
  return row;
}

std::span<const InkedPoint> Raster::clip(Outline& outline) const {
  const std::array<Vec4, 5> planes{
      {{0, 0, -1, 1}, {1, 0, 0, 0}, {0, 1, 0, 0}, {-1, 0, 0, float(width_)}, {0, -1, 0, float(height_)}}};
  for (const Vec4& plane : planes) {
    const float allowed = &plane == &planes[0] ? 0 : margin;
    std::array<float, std::tuple_size_v<decltype(outline.points)>> inside;
    bool inSight = false, whole = true;
    for (std::size_t i = 0; i < outline.count; ++i) {
      const ScreenPoint& at = outline.points[i].at;
      const float distance = glm::dot(at, plane);
      inside[i] = distance + allowed * at.w;
      inSight |= distance >= 0;
      whole &= inside[i] >= 0;
    }
    if (!inSight) return {};
    if (whole) continue;
    Outline kept;
    for (std::size_t i = 0; i < outline.count; ++i) {
      const std::size_t next = (i + 1) % outline.count;
      if (inside[i] >= 0) kept.add(outline.points[i]);
      if ((inside[i] >= 0) == (inside[next] >= 0)) continue;
      // Always from the inside out, so that neighbours that share the edge are cut at the same point.
      const std::size_t near = inside[i] >= 0 ? i : next, beyond = inside[i] >= 0 ? next : i;
      const float share = inside[near] / (inside[near] - inside[beyond]);
      const InkedPoint &from = outline.points[near], &to = outline.points[beyond];
      kept.add({from.at + (to.at - from.at) * share, from.ink + (to.ink - from.ink) * share});
    }
    outline = kept;
  }
  for (std::size_t i = 0; i < outline.count; ++i) {
    ScreenPoint& point = outline.points[i].at;
    point = Vec4(Vec3(point) / point.w, 1 / point.w);
  }
  return {outline.points.data(), outline.count};
}

Raster::Range Raster::trace(std::span<const InkedPoint> outline) {
  const auto corner = [&](std::size_t i) -> const ScreenPoint& { return outline[i % outline.size()].at; };
  float area = 0, top = 1e9f, bottom = -1e9f;
  for (std::size_t i = 0; i < outline.size(); ++i) {
    area += corner(i).x * corner(i + 1).y - corner(i + 1).x * corner(i).y;
    top = std::min(top, corner(i).y);
    bottom = std::max(bottom, corner(i).y);
  }
  if (area == 0) return {};
  const auto rowBeyond = [&](float y) { return std::clamp(firstBeyond(y), rows_.begin, rows_.end); };
  for (std::size_t i = 0; i < outline.size(); ++i) {
    const bool falling = corner(i).y < corner(i + 1).y;
    const ScreenPoint &upper = corner(falling ? i : i + 1), &lower = corner(falling ? i + 1 : i);
    const int end = rowBeyond(lower.y);
    const float slope = (lower.x - upper.x) / (lower.y - upper.y);
    // Where corners run clockwise on the screen, the falling edges are the right ones.
    auto side = falling == (area > 0) ? &Range::end : &Range::begin;
    for (int y = rowBeyond(upper.y); y < end; ++y) {
      const int column = firstBeyond(upper.x + (float(y) + 0.5f - upper.y) * slope);
      spans_[std::size_t(y)].*side = std::clamp(column, columns_.begin, columns_.end);
    }
  }
  return {rowBeyond(top), rowBeyond(bottom)};
}

void Raster::fill(std::span<const InkedPoint> polygon, Depth depth) {
  Outline outline;
  for (const InkedPoint& point : polygon) outline.add(point);
  const std::span<const InkedPoint> inSight = clip(outline);
  for (std::size_t i = 2; i < inSight.size(); ++i) fillTriangle({inSight[0], inSight[i - 1], inSight[i]}, depth);
}

void Raster::fillTriangle(const std::array<InkedPoint, 3>& corners, Depth depth) {
  const Range rows = trace(corners);
  if (rows.begin >= rows.end) return;

  const auto& [a, b, c] = corners;
  const Vec2 toB = Vec2(b.at) - Vec2(a.at), toC = Vec2(c.at) - Vec2(a.at);
  const float area = toB.x * toC.y - toC.x * toB.y;
  if (std::abs(area) < 1e-6f) return;  // a line has no slopes
  const auto across = [&](auto atA, auto atB, auto atC) { return ((atB - atA) * toC.y - (atC - atA) * toB.y) / area; };
  const auto down = [&](auto atA, auto atB, auto atC) { return ((atC - atA) * toB.x - (atB - atA) * toC.x) / area; };
  const float nearerAcross = across(a.at.z, b.at.z, c.at.z), nearerDown = down(a.at.z, b.at.z, c.at.z);
  const Ink inkAcross = across(a.ink, b.ink, c.ink), inkDown = down(a.ink, b.ink, c.ink);
  const Ints inkStep = fixed(inkAcross, 0);
  const Ints fullInk = fixed(Ink(1), 0);
  const auto [farthest, nearest] = std::minmax({a.at.z, b.at.z, c.at.z});

  for (int y = rows.begin; y < rows.end; ++y) {
    const auto [begin, end] = spans_[std::size_t(y)];
    if (begin >= end) continue;
    const Vec2 offset = Vec2(float(begin) + 0.5f, float(y) + 0.5f) - Vec2(a.at);
    // Within a sliver the slopes are too steep to be exact.
    const float near = std::clamp(a.at.z + offset.x * nearerAcross + offset.y * nearerDown, farthest, nearest);
    Ints ink = fixed(a.ink + inkAcross * offset.x + inkDown * offset.y, 32768);
    ink = ink > 0 ? ink : 0;
    ink = ink < fullInk ? ink : fullInk;
    shade(
        {pixels(y) + begin, depths(y) + begin, end - begin, width_ - begin, near, nearerAcross, depth == Depth::write},
        ink, inkStep);
  }
}

}  // namespace engine
