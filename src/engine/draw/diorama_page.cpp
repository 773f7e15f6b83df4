// Draws the sky and the pages on the ground.
#include "engine/draw/band.h"
#include "engine/draw/diorama_frame.h"

#include <algorithm>
#include <cmath>

namespace engine {

namespace {

// A page without end reaches this far; from there on it is a line on the horizon.
constexpr float endless = 20000;

// The sky changes from `horizon` to `top` over this height above its lower end, as a share of the distance.
constexpr float skyHeight = 0.22f;

// With fog, the sky starts in the fog's colour, so that a page fades into it. It reaches its own colour at this share
// of `skyHeight`.
constexpr float hazeShare = 0.3f;

// Fog is computed once for this many pixels of a row.
constexpr int exactEvery = 32;

// In perspective, lines fade out before the gaps between them shrink to this many pixels.
constexpr float leastGap = 6;

// Segments of a line; fog and fading are computed at their ends.
constexpr int lineParts = 8;

// A page's directions, and how far it reaches from its centre.
struct Sheet {
  Vec3 center, right, ahead;
  Vec2 low, high;

  Vec3 at(Vec2 place) const { return center + right * place.x + ahead * place.y; }
  Vec2 placeOf(Vec3 point) const { return {dot(point - center, right), dot(point - center, ahead)}; }
};

Sheet sheetOf(const DioramaFrame& frame, const Page& page) {
  const Quat turn = aboutAxis(axis::up, page.yaw);
  Sheet sheet{page.center, turn * axis::right, turn * axis::forward, page.size / -2.f, page.size / 2.f};
  const Vec2 camera = sheet.placeOf(frame.view.position);
  for (int side : {0, 1})
    if (page.size[side] <= 0) {
      sheet.low[side] = camera[side] - endless;
      sheet.high[side] = camera[side] + endless;
    }
  return sheet;
}

// Compiled twice: the AVX2 version runs about twice as fast.
[[gnu::target_clones("default", "avx2")]] void fillRow(Pixel* __restrict pixels, float* __restrict depths, int count,
                                                       Pixel color, float depth, float step) {
  for (int i = 0; i < count; ++i) {
    // Clamped, as an endless page reaches beyond the far plane.
    const float here = std::max(depth + float(i) * step, 1e-9f);
    const bool inFront = here >= depths[i];
    pixels[i] = inFront ? color : pixels[i];
    depths[i] = inFront ? here : depths[i];
  }
}

void fillSheet(const DioramaFrame& frame, const Sheet& sheet, Color color) {
  const auto slopes =
      PlaneSlopes::of({frame.point(sheet.center), frame.direction(sheet.right), frame.direction(sheet.ahead)});
  if (!slopes) return;
  const auto corner = [&](float x, float y) { return frame.point(sheet.at({x, y})); };
  const ScreenPoint corners[] = {corner(sheet.low.x, sheet.low.y), corner(sheet.high.x, sheet.low.y),
                                 corner(sheet.high.x, sheet.high.y), corner(sheet.low.x, sheet.high.y)};
  // Without fog, or if the camera isn't tilted sideways, each row has one colour.
  const bool even = frame.diorama.fog.end <= 0 || std::abs(slopes->whole.dx) < 1e-7f;
  frame.raster.fillRows(corners, [&frame, slopes = *slopes, color, even](const Raster::Row& row) {
    const Fog& fog = frame.diorama.fog;
    for (int x = row.columns.begin; x < row.columns.end;) {
      const int stop = even ? row.columns.end : std::min(x + exactEvery, row.columns.end), done = x - row.columns.begin;
      const Vec2 middle(float(x + stop) / 2, float(row.y) + 0.5f);
      const Pixel pixel = toPixel(lerp(color, fog.color, frame.fogAt(frame.distance(slopes, middle))));
      const float depth = slopes.depth.at({float(x) + 0.5f, float(row.y) + 0.5f});
      fillRow(row.pixels + done, row.depths + done, stop - x, pixel, depth, slopes.depth.dx);
      x = stop;
    }
  });
}

// The part of a page where lines can be told apart: its middle and its radius.
struct Readable {
  Vec2 middle;
  float radius;
};

Readable readablePart(const DioramaFrame& frame, const Sheet& sheet, float spacing) {
  const CameraView& view = frame.view;
  const float height = std::abs(view.position.y - sheet.center.y);
  if (view.orthographicSize <= 0) {
    const float radius = std::sqrt(spacing * view.pixelsPerUnit(1) * height / leastGap);
    return {sheet.placeOf(view.position), height < radius ? radius : 0};
  }
  const float slant = std::max(std::abs(frame.sight.y), 0.1f);
  const float widest = std::max(view.viewport.width / view.viewport.height, 1.f) * view.orthographicSize;
  return {sheet.placeOf(view.position + frame.sight * (height / slant)), 2 * widest / slant};
}

// Draws a line parallel to one axis of the sheet (`along`: 0 for `right`, 1 for `ahead`), at `place` on the other axis.
void drawLine(const DioramaFrame& frame, const Sheet& sheet, int along, float place, Vec2 reach, float width,
              const Readable* readable, Color color) {
  Band band(frame, {.nearer = 0.05f});
  const Vec3 direction = along == 0 ? sheet.right : sheet.ahead, across = along == 0 ? sheet.ahead : sheet.right;
  for (int i = 0; i <= lineParts; ++i) {
    Vec2 at;
    at[along] = lerp(reach.x, reach.y, float(i) / lineParts);
    at[1 - along] = place;
    const float away = readable ? distance(at, readable->middle) / readable->radius : 0;
    band.add({sheet.at(at), across * (width / 2), direction, color.withAlpha(color.a * clamp01(1 - away * away))});
  }
}

void drawLines(const DioramaFrame& frame, const Sheet& sheet, const Page& page) {
  const Readable readable = readablePart(frame, sheet, page.lineSpacing);
  for (int along : {0, 1}) {
    const int other = 1 - along;
    const auto from = [&](int side) { return std::max(sheet.low[side], readable.middle[side] - readable.radius); };
    const auto to = [&](int side) { return std::min(sheet.high[side], readable.middle[side] + readable.radius); };
    if (from(along) >= to(along)) continue;
    const float before = std::floor(from(other) / page.lineSpacing), end = std::ceil(to(other) / page.lineSpacing);
    for (float line = 1; before + line < end; ++line)
      drawLine(frame, sheet, along, (before + line) * page.lineSpacing, {from(along), to(along)}, page.lineWidth,
               &readable, page.line);
  }
}

void drawEdges(const DioramaFrame& frame, const Sheet& sheet, const Page& page) {
  for (int along : {0, 1})
    if (page.size[1 - along] > 0)
      for (float place : {sheet.low[1 - along], sheet.high[1 - along]})
        drawLine(frame, sheet, along, place, {sheet.low[along], sheet.high[along]}, page.edgeWidth, nullptr, page.edge);
}

float slopeOf(Vec3 ahead) { return ahead.y / std::max(length(Vec2(ahead.x, ahead.z)), 1e-3f); }

Color backgroundAt(const DioramaFrame& frame, int y, float foot) {
  const Background& background = frame.diorama.background;
  if (background.kind == Background::Kind::plain) return background.top;
  const Fog& fog = frame.diorama.fog;
  const Vec2 middle{frame.view.viewport.center().x, frame.pictureHeight - float(y) - 0.5f};
  const float height = (slopeOf(frame.view.rayThrough(middle).direction) - foot) / skyHeight;
  const Color sky = lerp(background.horizon, background.top, height);
  return fog.end > fog.start ? lerp(fog.color, sky, height / hazeShare) : sky;
}

}  // namespace

void paintBackground(const DioramaFrame& frame) {
  const Background& background = frame.diorama.background;
  if (background.kind == Background::Kind::none) return;
  // Behind a page that ends, the sky begins at its far edge.
  float foot = 0;
  if (const std::vector<Page>& pages = frame.diorama.pages; !pages.empty() && pages.front().size.y > 0) {
    const Vec3 edge = pages.front().center + axis::forward * (pages.front().size.y / 2) - frame.view.position;
    foot = slopeOf({0, edge.y, edge.z});
  }
  frame.raster.fillBackground([&frame, foot](int y) { return toPixel(backgroundAt(frame, y, foot)); });
}

void paintPage(const DioramaFrame& frame, const Page& page) {
  const Sheet sheet = sheetOf(frame, page);
  fillSheet(frame, sheet, page.color);
  if (page.lineSpacing > 0) drawLines(frame, sheet, page);
  if (page.edgeWidth > 0) drawEdges(frame, sheet, page);
}

}  // namespace engine
