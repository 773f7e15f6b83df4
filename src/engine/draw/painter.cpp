#include "engine/draw/painter.h"

#include "engine/draw/bounded_cache.h"
#include "engine/draw/fitted_picture.h"
#include "engine/draw/font.h"
#include "engine/draw/shapes.h"

#include <glm/gtc/epsilon.hpp>

namespace engine {

namespace {

// Rotated and hugely enlarged things are drawn on an intermediate bitmap first. This is its largest width and height,
// in pixels.
constexpr float largestSheet = 1600;
constexpr float largestPicture = 4096;
constexpr float largestLetter = 256;

int quarters(float value) { return nearestPixel(value * 4); }
// Rounds a size to pixels; everything larger than 0 takes at least one.
int roundedSize(float value) { return value <= 0 ? 0 : std::max(nearestPixel(value), 1); }

PixelRect filledPart(PixelRect box, PictureFill::Way way, float amount) {
  if (way == PictureFill::Horizontal) box.right = box.left + nearestPixel(float(box.width()) * amount);
  if (way == PictureFill::Vertical) box.bottom = box.top + nearestPixel(float(box.height()) * amount);
  return box;
}

PictureFit fitFor(const PictureStyle& style, PixelRect box, Vec2 scale) {
  PictureFit fit{.width = box.width(), .height = box.height(), .flipped = style.flipped, .grey = style.grey};
  const Vec4& borders = style.borders;
  if (borders != Vec4(0)) {
    fit.borders = {nearestPixel(borders[0]), nearestPixel(borders[3]), nearestPixel(borders[2]),
                   nearestPixel(borders[1])};
    // A picture smaller than its borders squeezes them.
    const float x = std::min(style.borderScale * scale.x, float(box.width()) / std::max(borders[0] + borders[2], 1.f));
    const float y = std::min(style.borderScale * scale.y, float(box.height()) / std::max(borders[1] + borders[3], 1.f));
    fit.fittedBorders = {int(borders[0] * x), int(borders[3] * y), int(borders[2] * x), int(borders[1] * y)};
  }
  return fit;
}

// Returns the placement that stretches a picture from `pictureInMotion` to its box, so that its rim lies outside.
Placement stretched(const PackedBitmap& bitmap, PixelRect box) {
  const Vec2 scale = Vec2(box.width(), box.height()) / Vec2(bitmap.width(), bitmap.height());
  return {{scale.x, 0}, {0, scale.y}, Vec2(box.left, box.top) - scale};
}

}  // namespace

// A surface for drawing without rotation, and the conversion from interface units to its pixels.
struct Painter::View {
  Surface surface;
  Vec2 scale, origin;

  float x(float units) const { return origin.x + units * scale.x; }
  float y(float units) const { return origin.y - units * scale.y; }

  // Rounds each edge, so that areas that touch in interface units touch in pixels, too.
  PixelRect edges(Rect area) const {
    const int left = nearestPixel(x(area.x)), top = nearestPixel(y(area.top()));
    return {left, top, std::max(nearestPixel(x(area.right())), left + (area.width > 0)),
            std::max(nearestPixel(y(area.y)), top + (area.height > 0))};
  }
  // Rounds position and size, so that moving things keep their size in pixels.
  PixelRect sized(Rect area) const {
    const int left = nearestPixel(x(area.x)), top = nearestPixel(y(area.top()));
    return {left, top, left + roundedSize(area.width * scale.x), top + roundedSize(area.height * scale.y)};
  }
};

struct Painter::Sector {
  Vec2 center{0};
  float begin = 0, sweep = 360;
};

void Painter::begin(Bitmap& picture) {
  ++framesBegun;
  if (!std::exchange(isSheetUsed_, false)) sheet_ = {};
  target_ = &picture;
  surface_ = Surface(picture);
  const float pixelsPerUnit = float(picture.height()) / unitsHigh;
  state_ = {{{pixelsPerUnit, 0}, {0, -pixelsPerUnit}, {0, float(picture.height())}}, 1, surface_.clip};
}

void Painter::place(const Placement& placement) { state_.placement = state_.placement * placement; }

void Painter::fade(float opacity) { state_.opacity *= clamp01(opacity); }

void Painter::clip(Rect area) { state_.clip = state_.clip.within(pixelBounds(area)); }

bool Painter::shows(Rect area) const {
  return state_.opacity > 0 && !state_.clip.empty() && !pixelBounds(area).grown(1).within(state_.clip).empty();
}

PixelRect Painter::pixelBounds(Rect area) const {
  const Placement& p = state_.placement;
  const Vec2 corner = p.apply({area.x, area.y}), across = p.right * area.width, upward = p.up * area.height;
  const Vec2 low = corner + glm::min(across, Vec2(0)) + glm::min(upward, Vec2(0));
  const Vec2 high = corner + glm::max(across, Vec2(0)) + glm::max(upward, Vec2(0));
  return {nearestPixel(low.x), nearestPixel(low.y), nearestPixel(high.x), nearestPixel(high.y)};
}

bool Painter::isUpright() const {
  const Placement& p = state_.placement;
  return p.right.y == 0 && p.up.x == 0 && p.right.x > 0 && p.up.y < 0;
}

Vec2 Painter::scale() const { return {length(state_.placement.right), length(state_.placement.up)}; }

// Draws directly on the picture, or through an intermediate bitmap if the placement is rotated or mirrored, or the area
// larger than `mostPixels`.
template <class Draw>
void Painter::draw(Rect area, Draw&& drawUpright, float mostPixels) {
  if (!shows(area)) return;
  const bool isSmall = std::max(area.width * scale().x, area.height * scale().y) <= mostPixels;
  if (isUpright() && isSmall)
    drawUpright(View{surface_.clipped(state_.clip), scale(), state_.placement.origin});
  else
    drawOnSheet(area, scale(), {}, drawUpright);
}

// Draws on an intermediate bitmap without rotation and opacity, cuts it to a sector, and puts it on the picture with
// the current placement and opacity.
template <class Draw>
void Painter::drawOnSheet(Rect area, Vec2 scale, const Sector& sector, Draw&& drawUpright) {
  constexpr float margin = 2;
  const Vec2 size(area.width, area.height);
  if (size.x <= 0 || size.y <= 0 || scale.x <= 0 || scale.y <= 0) return;
  scale = glm::min(scale, Vec2(largestSheet) / size);
  isSheetUsed_ = true;
  sheet_.resizeAndClear(int(size.x * scale.x + 2 * margin + 1), int(size.y * scale.y + 2 * margin + 1));
  const Vec2 origin = Vec2(margin) + Vec2(-area.x, area.top()) * scale;
  const float opacity = std::exchange(state_.opacity, 1.f);
  drawUpright(View{Surface(sheet_), scale, origin});
  state_.opacity = opacity;
  keepSector(sheet_, origin + Vec2(sector.center.x, -sector.center.y) * scale, sector.begin, sector.sweep);

  const Placement fromSheet{{1 / scale.x, 0}, {0, -1 / scale.y}, Vec2(-origin.x, origin.y) / scale};
  Placement placement = state_.placement * fromSheet;
  // Without rotation, whole pixels keep the drawing crisp.
  if (placement.right.y == 0 && placement.up.x == 0) placement.origin = glm::round(placement.origin);
  const Tint tint({1, 1, 1, opacity});
  if (glm::all(glm::epsilonEqual(Vec4(placement.right, placement.up), Vec4(1, 0, 0, 1), 1e-4f)))
    put(surface_.clipped(state_.clip), sheet_, int(placement.origin.x), int(placement.origin.y), tint);
  else
    putTurned(surface_.clipped(state_.clip), sheet_, placement, tint);
}

void Painter::rectangle(Rect area, Color color) {
  draw(area, [&](const View& view) { fill(view.surface, view.edges(area), toPixel(seen(color))); });
}

void Painter::panel(Rect area, const PanelStyle& style) {
  const bool hasShadow = style.shadow.a > 0;
  const float reach = hasShadow ? style.shadowSize : 0;
  const auto drawUpright = [&](const View& view) {
    PixelRect box = view.sized(area);
    if (box.empty()) return;
    const float scale = std::min(view.scale.x, view.scale.y);
    PanelShape shape;
    shape.edgeHeight = std::clamp(nearestPixel(style.edgeHeight * scale), 0, box.height() - 1);
    shape.radius =
        std::clamp(nearestPixel(style.radius * scale), 0, std::min(box.width(), box.height() - shape.edgeHeight) / 2);
    shape.fill = toPixel(style.fill);
    shape.edge = toPixel(style.edge);
    if (style.line.a > 0) {
      shape.lineWidth = quarters(style.lineWidth * scale);
      shape.line = toPixel(style.line);
    }
    if (hasShadow) {
      shape.shadowSize = nearestPixel(reach * scale);
      shape.shadow = toPixel(style.shadow);
    }
    putStretched(view.surface, panelBitmap(shape), box.grown(shape.shadowSize), Tint({1, 1, 1, state_.opacity}));
  };
  // Only the panel's corners limit the size: its sides and its middle are stretched.
  const float corner = std::min(style.radius, std::min(area.width, area.height) / 2) + style.edgeHeight + reach;
  const bool isSmall = 2 * corner * std::max(scale().x, scale().y) <= largestSheet;
  draw({area.x - reach, area.y - reach, area.width + 2 * reach, area.height + 2 * reach}, drawUpright,
       isSmall ? std::numeric_limits<float>::infinity() : largestSheet);
}

void Painter::line(Vec2 from, Vec2 to, float width, Color color) {
  const Vec2 low = glm::min(from, to) - width / 2, size = glm::abs(from - to) + width;
  draw({low.x, low.y, size.x, size.y}, [&](const View& view) {
    putLine(view.surface, {view.x(from.x), view.y(from.y)}, {view.x(to.x), view.y(to.y)},
            width * std::min(view.scale.x, view.scale.y), toPixel(seen(color)));
  });
}

void Painter::disc(Vec2 center, float radius, Color color) {
  const Rect area{center.x - radius, center.y - radius, 2 * radius, 2 * radius};
  const auto drawUpright = [&](const View& view) {
    const PixelRect box = view.sized(area);
    put(view.surface, discMask(box.width(), box.height()), box.left, box.top, toPixel(seen(color)));
  };
  draw(area, drawUpright, largestSheet);
}

void Painter::picture(const PackedBitmap& bitmap, Rect area, const PictureStyle& style) {
  const PictureFill& filled = style.fill;
  const float amount = filled.way == PictureFill::Whole ? 1 : clamp01(filled.amount);
  if (bitmap.empty() || amount == 0) return;
  const auto drawUpright = [&](const View& view) {
    const PixelRect box = view.sized(area);
    const Surface shown = view.surface.clipped(filledPart(box, filled.way, amount));
    const Tint tint(seen(style.tint));
    const PictureFit fit = fitFor(style, box, view.scale);
    if (const Bitmap* moving = pictureInMotion(bitmap, fit))
      putTurned(shown, *moving, stretched(bitmap, box), tint);
    else
      put(shown, fittedPicture(bitmap, fit), box.left, box.top, tint);
  };
  if (filled.way != PictureFill::Radial || amount == 1)
    return draw(area, drawUpright, std::max({largestPicture, float(bitmap.width()), float(bitmap.height())}));
  if (shows(area)) drawOnSheet(area, scale(), {area.center(), 0, amount * 360}, drawUpright);
}

void Painter::text(const TextLayout& layout, Vec2 lowerLeft, const TextPaint& paint) {
  const auto faded = scope();
  fade(paint.color.a);
  const float outline = paint.outline.a > 0 ? paint.outlineWidth : 0;
  const float reach = outline + 2;
  const Rect& bounds = layout.bounds;
  const Rect area{lowerLeft.x + bounds.x - reach, lowerLeft.y + bounds.y - reach, bounds.width + 2 * reach,
                  bounds.height + 2 * reach};
  if (!shows(area)) return;

  const auto drawUpright = [&](const View& view) {
    const auto drawAll = [&](float grownBy, std::optional<Color> single) {
      for (const PlacedCharacter& c : layout.characters) {
        const Vec2 at = lowerLeft + c.position;
        const int x = nearestPixel(view.x(at.x) * 4), y = nearestPixel(view.y(at.y));
        const Glyph& glyph = glyphFor({c.character, nearestPixel(c.size * view.scale.y * 2), x & 3,
                                       quarters(grownBy * view.scale.y), layout.bold});
        const Color color = single ? *single : c.color.value_or(paint.color.withAlpha(1));
        put(view.surface, glyph.mask, (x >> 2) + glyph.left, y + glyph.top, toPixel(seen(color)));
      }
    };
    if (outline > 0) drawAll(outline, paint.outline);
    drawAll(0, std::nullopt);
  };
  // Letters are drawn with the same scale in both directions, and at most `largestLetter` pixels high; the rest is done
  // by stretching the intermediate bitmap.
  const Vec2 size = scale();
  float largest = std::max(layout.fontSize, 1.f);
  for (const PlacedCharacter& c : layout.characters) largest = std::max(largest, c.size);
  const float letters = std::min(std::max(size.x, size.y), largestLetter / largest);
  const bool isPlain =
      isUpright() && std::max(std::abs(size.x - letters), std::abs(size.y - letters)) < 0.01f * letters;
  // A faded text with an outline is drawn opaque on the intermediate bitmap and then faded as a whole. Otherwise the
  // outline would shine through the letters.
  if (isPlain && (state_.opacity == 1 || outline == 0))
    drawUpright(View{surface_.clipped(state_.clip), size, state_.placement.origin});
  else
    drawOnSheet(area, Vec2(letters), {}, drawUpright);
}

}  // namespace engine
