/*
 * Turns convex polygons into pixels in two phases. `fill` and `fillRows` clip a polygon while it
 * still carries w, divide by w and hand it to `put`, which stores a clockwise outline and the
 * number of a record that says what fills it. `paint` then cuts the area into strips of rows and,
 * in each, goes through the stored things in the order they were added: it traces the outline into
 * one span a row, then fills the spans. Strips only read the shared lists and write to rows of
 * their own, so they need no locks. `begin` has to come first, since it sets the target and
 * empties the lists.
 */
#include "engine/draw/raster.h"

#include "engine/base/parallel.h"
#include "engine/draw/lanes.h"
#include "engine/draw/raster_strip.h"

#include <algorithm>
#include <cmath>
#include <utility>

namespace engine {

namespace {

// Polygons are cut this far outside the picture, in pixels, so that screen positions stay exact.
constexpr float margin = 1024;

// With 1920 columns this makes strips of 65536 / 1920 = 34 rows.
constexpr int pixelsAStrip = 1 << 16;

using Ints = std::int32_t __attribute__((vector_size(16)));

// Converts to 0..255 in 16.16 fixed point, in the pixels' channel order.
Ints fixed(Ink ink, float offset) {
  // Without this limit, a value could exceed what an int32 holds, and converting it would be
  // undefined.
  constexpr float most = 1 << 30;  // slopes across very thin triangles can be arbitrarily large
  // An ink of 0.5 becomes 8355840, which is 127.5 in 16.16; an offset of 32768 adds the half that
  // makes a later shift round instead of cut.
  const Vec4 value = glm::clamp(ink * (255.f * 65536) + offset, -most, most);
  // Blue comes first, so that channel n belongs at bit 8 × n of 0xAARRGGBB.
  return Ints{std::int32_t(value.b), std::int32_t(value.g), std::int32_t(value.r), std::int32_t(value.a)};
}

template <int number, bool canPick>
struct FaceLanes : Lanes<number, canPick> {
  using Base = Lanes<number, canPick>;
  using Base::count;
  using typename Base::Pixels;

  // Each group's colour is computed from the start of the stretch, not from the group before, so
  // hidden groups can be skipped. The last group may reach past `length`: with 10 pixels and 8
  // lanes, it covers 8 to 15.
  [[gnu::always_inline]] static void shade(const Stretch& stretch, Ints ink, Ints inkStep) {
    for (int at = 0; at < stretch.length; at += count) {
      const auto shown = Base::inSight(stretch, at);
      if (!Base::any(shown)) continue;
      Pixels laid{};
#pragma GCC unroll 4
      // Unsigned lanes wrap around, so falling slopes work too: from 128.0 with a step of -1.0,
      // lane 3 gets 125. The mask keeps a channel out of its neighbours' bits.
      for (int channel = 0; channel < 4; ++channel)
        laid |= ((Pixel(ink[channel]) + Pixels(Base::numbersFrom(at)) * Pixel(inkStep[channel])) >> 16 & 255)
                << 8 * channel;
      Base::put(stretch, at, laid, shown);
    }
  }
};

using Shade = void(const Stretch& stretch, Ints ink, Ints inkStep);
void shadePlainly(const Stretch& stretch, Ints ink, Ints inkStep) { FaceLanes<8, false>::shade(stretch, ink, inkStep); }
// The wider instructions are confined to functions with a target attribute, into which `shade` is
// inlined. They may only be called on processors that have them.
[[gnu::target("avx2")]] void shadeWithAvx2(const Stretch& stretch, Ints ink, Ints inkStep) {
  FaceLanes<8, true>::shade(stretch, ink, inkStep);
}
[[gnu::target("avx512bw,avx512vl")]] void shadeWithAvx512(const Stretch& stretch, Ints ink, Ints inkStep) {
  FaceLanes<16, true>::shade(stretch, ink, inkStep);
}
// Indexed by `laneForm`, so the order must match its values.
constexpr std::array<Shade*, 3> shades{shadePlainly, shadeWithAvx2, shadeWithAvx512};

}  // namespace

// The pixel pointer is used until `paint` returns, so the target must live and keep its storage
// until then. Depths aren't touched here; each strip clears its own rows.
void Raster::begin(Bitmap& target, Rect area) {
  pixels_ = target.edit().data();
  width_ = target.width();
  height_ = target.height();
  // Both edges are rounded alike, so areas that share an edge neither overlap nor leave a gap.
  const auto within = [](float edge, int size) { return std::clamp(firstBeyond(edge), 0, size); };
  columns_ = {within(area.x, width_), within(area.right(), width_)};
  rows_ = {within(area.y, height_), within(area.top(), height_)};
  things_.clear();
  corners_.clear();
  faces_.clear();
  pictures_.clear();
  rowPainters_.clear();
}

// The result points into `outline`, which is changed in place, so it lasts only as long as that
// does.
std::span<const InkedPoint> Raster::clip(Outline& outline) const {
  const std::array<Vec4, 5> planes{
      {{0, 0, -1, 1}, {1, 0, 0, 0}, {0, 1, 0, 0}, {-1, 0, 0, float(width_)}, {0, -1, 0, float(height_)}}};
  for (const Vec4& plane : planes) {
    // Distances are still multiplied by w, and so must the margin be. With w = 1, a corner at x =
    // -500 has the distance -500 but 524 left within the margin, so it needs no cut.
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
    // This tests the picture's real edge, not the margin, so a polygon that lies wholly in the
    // margin is dropped.
    if (!inSight) return {};
    if (whole) continue;
    Outline kept;
    for (std::size_t i = 0; i < outline.count; ++i) {
      const std::size_t next = (i + 1) % outline.count;
      if (inside[i] >= 0) kept.add(outline.points[i]);
      if ((inside[i] >= 0) == (inside[next] >= 0)) continue;
      // Always from the inside out, so that neighbours that share the edge are cut at the same point.
      const std::size_t near = inside[i] >= 0 ? i : next, beyond = inside[i] >= 0 ? next : i;
      // The two values have different signs, so the divisor is never 0. From x = -500 (524) to x =
      // -1500 (-476) the share is 0.524, which cuts at x = -1024.
      const float share = inside[near] / (inside[near] - inside[beyond]);
      const InkedPoint &from = outline.points[near], &to = outline.points[beyond];
      kept.add({from.at + (to.at - from.at) * share, from.ink + (to.ink - from.ink) * share});
    }
    outline = kept;
  }
  for (std::size_t i = 0; i < outline.count; ++i) {
    ScreenPoint& point = outline.points[i].at;
    // Must follow the clipping, which needs the undivided positions. Afterwards w holds its own
    // reciprocal.
    point = Vec4(Vec3(point) / point.w, 1 / point.w);
  }
  return {outline.points.data(), outline.count};
}

int Raster::rowBeyond(float y) const { return std::clamp(firstBeyond(y), rows_.begin, rows_.end); }

// `number` is the place that the caller's record will take in its list, so callers pass the list's
// size and add the record afterwards, even if nothing is stored here.
void Raster::put(Thing::Kind kind, std::size_t number, std::span<const InkedPoint> outline) {
  float top = 1e9f, bottom = -1e9f, area = 0;
  for (std::size_t i = 0; i < outline.size(); ++i) {
    const ScreenPoint &at = outline[i].at, &next = outline[(i + 1) % outline.size()].at;
    // Adds up to twice the area, positive if the corners run clockwise on the screen, where y
    // points down: (0, 0), (10, 0), (0, 10) gives 100.
    area += at.x * next.y - next.x * at.y;
    top = std::min(top, at.y);
    bottom = std::max(bottom, at.y);
  }
  const PixelRange reach{rowBeyond(top), rowBeyond(bottom)};
  // An outline that was clipped away has no corners, hence no area, and ends here too.
  if (area == 0 || reach.size() <= 0) return;
  things_.push_back(
      {kind, std::uint32_t(number), std::uint32_t(corners_.size()), std::uint32_t(outline.size()), reach});
  for (const InkedPoint& point : outline) corners_.push_back(Vec2(point.at));
  // `trace` tells left edges from right ones by their direction, so all outlines must run the same
  // way.
  if (area < 0) std::reverse(corners_.end() - std::ptrdiff_t(outline.size()), corners_.end());
}

void Raster::fill(std::span<const InkedPoint> polygon, Depth depth) {
  Outline outline;
  for (const InkedPoint& point : polygon) outline.add(point);
  const std::span<const InkedPoint> inSight = clip(outline);
  // A fan around the first corner, which covers the polygon exactly because it is convex. Fewer
  // than three corners give no triangle.
  for (std::size_t i = 2; i < inSight.size(); ++i) placeFace({inSight[0], inSight[i - 1], inSight[i]}, depth);
}

void Raster::placeFace(const std::array<InkedPoint, 3>& corners, Depth depth) {
  const auto& [a, b, c] = corners;
  const Vec2 toB = Vec2(b.at) - Vec2(a.at), toC = Vec2(c.at) - Vec2(a.at);
  const float area = toB.x * toC.y - toC.x * toB.y;
  if (std::abs(area) < 1e-6f) return;  // a triangle without an area has no slopes
  // Solves for the change per pixel to the right, and `down` for that per row. For corners (0, 0),
  // (10, 0), (0, 10) with values 0, 1, 0, it is 1 × 10 / 100 = 0.1 across and 0 down.
  const auto across = [&](auto atA, auto atB, auto atC) { return ((atB - atA) * toC.y - (atC - atA) * toB.y) / area; };
  const auto down = [&](auto atA, auto atB, auto atC) { return ((atC - atA) * toB.x - (atB - atA) * toC.x) / area; };
  // A larger z is nearer.
  const auto [farthest, nearest] = std::minmax({a.at.z, b.at.z, c.at.z});
  put(Thing::face, faces_.size(), corners);
  faces_.push_back({Vec2(a.at), a.ink, across(a.ink, b.ink, c.ink), down(a.ink, b.ink, c.ink), a.at.z,
                    across(a.at.z, b.at.z, c.at.z), down(a.at.z, b.at.z, c.at.z), farthest, nearest, depth});
}

void Raster::fillRows(std::span<const ScreenPoint> polygon, PaintRow paint) {
  Outline outline;
  for (ScreenPoint point : polygon) outline.add({point, Ink(0)});
  put(Thing::rows, rowPainters_.size(), clip(outline));
  rowPainters_.push_back(std::move(paint));
}

void Raster::fillBackground(std::function<Pixel(int y)> colorAt) {
  background_ = std::move(colorAt);
  // Without corners nothing is traced, and whole rows of the area are filled. The depths stay as
  // they are.
  things_.push_back({Thing::background, 0, 0, 0, rows_});
}

void Raster::paint() {
  // The check for columns also keeps the division below from dividing by 0.
  if (things_.empty() || columns_.size() <= 0) return;
  const int height = std::max(pixelsAStrip / columns_.size(), 1);
  // Rounded up, so the last strip may be lower: 1080 rows in strips of 34 make 32 strips, the last
  // with 26 rows. Row painters and the background's callback run on these threads, several at
  // once.
  inParallel((rows_.size() + height - 1) / height, [&](int i) {
    // Kept by each thread from strip to strip, so that memory is seldom allocated anew.
    static thread_local Strip::Buffers room;
    const int first = rows_.begin + i * height;
    Strip(*this, {first, std::min(first + height, rows_.end)}, room).paint();
  });
}

Raster::Strip::Strip(const Raster& whole, PixelRange part, Buffers& own) : raster_(whole), rows_(part), buffers_(own) {
  const auto count = std::size_t(rows_.size());
  // The buffers only grow and keep old contents. That is why the flags are reset for each strip,
  // while spans are written by `trace` before they are read.
  buffers_.depths.resize(std::max(buffers_.depths.size(), count * std::size_t(raster_.width_)));
  buffers_.isDepthClear.assign(count, false);
  buffers_.spans.resize(std::max(buffers_.spans.size(), count));
}

// Returns the depths of a row. A row is cleared on first use, because a camera that draws little over another's picture
// needs only a few.
float* Raster::Strip::depths(int y) {
  // Rows count from the strip's first one, but columns from the picture's left edge, as they do in
  // `pixels`.
  const int number = y - rows_.begin;
  float* const row = buffers_.depths.data() + std::ptrdiff_t(number) * raster_.width_;
  if (!std::exchange(buffers_.isDepthClear[std::size_t(number)], true))
    std::fill(row + raster_.columns_.begin, row + raster_.columns_.end, 0.f);
  return row;
}

void Raster::Strip::paint() {
  for (const Thing& thing : raster_.things_)
    if (thing.reach.begin < rows_.end && thing.reach.end > rows_.begin) paint(thing);
}

void Raster::Strip::paint(const Thing& thing) {
  const PixelRange reach{std::max(thing.reach.begin, rows_.begin), std::min(thing.reach.end, rows_.end)};
  // Overwrites the spans of the thing before, so each thing must be filled before the next is
  // traced.
  if (thing.corners > 0) trace({raster_.corners_.data() + thing.firstCorner, thing.corners}, reach);
  switch (thing.kind) {
    case Thing::face: return paint(raster_.faces_[thing.number], reach);
    case Thing::picture: return paint(raster_.pictures_[thing.number], reach);
    case Thing::rows:
      for (int y = reach.begin; y < reach.end; ++y)
        if (const PixelRange columns = span(y); columns.size() > 0)
          raster_.rowPainters_[thing.number]({y, columns, pixels(y) + columns.begin, depths(y) + columns.begin});
      return;
    case Thing::background:
      for (int y = reach.begin; y < reach.end; ++y)
        std::fill_n(pixels(y) + raster_.columns_.begin, raster_.columns_.size(), raster_.background_(y));
      return;
  }
}

// Every row in reach is crossed by one falling and one rising edge, as the outline is convex and
// closed, so both ends of its span are set.
void Raster::Strip::trace(std::span<const Vec2> outline, PixelRange reach) {
  const auto rowBeyond = [&](float y) { return std::clamp(firstBeyond(y), reach.begin, reach.end); };
  for (std::size_t i = 0; i < outline.size(); ++i) {
    const Vec2 one = outline[i], other = outline[i + 1 < outline.size() ? i + 1 : 0];
    const bool falling = one.y < other.y;
    // Edges are always followed downwards, so two polygons that share one compute the same columns
    // for it, whichever way each runs along it.
    const Vec2 upper = falling ? one : other, lower = falling ? other : one;
    const int end = rowBeyond(lower.y);
    // A level edge divides by 0 here, but its loop has no rows, so the slope isn't used.
    const float slope = (lower.x - upper.x) / (lower.y - upper.y);
    // As corners run clockwise on the screen, the falling edges are the right ones.
    const auto side = falling ? &PixelRange::end : &PixelRange::begin;
    for (int y = rowBeyond(upper.y); y < end; ++y) {
      // Taken at the row's centre: from (10, 2) to (20, 7) the slope is 2, and row 2 is crossed at
      // 10 + 0.5 × 2 = 11.
      const int column = firstBeyond(upper.x + (float(y) + 0.5f - upper.y) * slope);
      span(y).*side = std::clamp(column, raster_.columns_.begin, raster_.columns_.end);
    }
  }
}

void Raster::Strip::paint(const Face& face, PixelRange reach) {
  const Ints inkStep = fixed(face.inkAcross, 0);
  const Ints fullInk = fixed(Ink(1), 0);
  const auto& shade = shades[std::size_t(laneForm)];
  for (int y = reach.begin; y < reach.end; ++y) {
    const auto [begin, end] = span(y);
    // Slivers between two pixel centres have rows without pixels.
    if (begin >= end) continue;
    const Vec2 offset = Vec2(float(begin) + 0.5f, float(y) + 0.5f) - face.from;
    // Clamped, because the slopes of very thin triangles are inexact.
    const float near =
        std::clamp(face.near + offset.x * face.nearAcross + offset.y * face.nearDown, face.farthest, face.nearest);
    Ints ink = fixed(face.ink + face.inkAcross * offset.x + face.inkDown * offset.y, 32768);
    // Clamps the row's first colour to 0..255. Otherwise a value just below 0 would come out of
    // the mask in `shade` as 255.
    ink = ink > 0 ? ink : 0;
    ink = ink < fullInk ? ink : fullInk;
    shade({pixels(y) + begin, depths(y) + begin, end - begin, raster_.width_ - begin, near, face.nearAcross,
           face.depth == Depth::write},
          ink, inkStep);
  }
}

}  // namespace engine
