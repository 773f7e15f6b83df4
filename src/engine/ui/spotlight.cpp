#include "engine/ui/spotlight.h"

#include "engine/draw/painter.h"
#include "engine/ui/painting.h"

namespace engine {

REGISTER(Spotlight)

namespace {

constexpr int rimSize = 257;        // pixels; odd, as the middle one is stretched between the corners
constexpr float cornerRadius = 18;  // interface units

// Makes a white bitmap with a transparent disc, whose edge is soft over this share of the radius.
Bitmap rim(float softness) {
  constexpr float radius = rimSize / 2.f;
  Bitmap bitmap(rimSize, rimSize);
  const std::span<Pixel> pixels = bitmap.edit();
  for (int i = 0; i < rimSize * rimSize; ++i) {
    const float out = length(Vec2(i % rimSize, i / rimSize) + 0.5f - radius) / radius;
    pixels[std::size_t(i)] = toPixel({1, 1, 1, glm::smoothstep(0.95f - softness, 0.95f, out)});
  }
  return bitmap;
}

void drawRim(Painter& painter, Rect hole, bool round, Color color) {
  static const PackedBitmap ofDisc = rim(0.1f), ofCorners = rim(0.4f);
  constexpr float corner = rimSize / 2;
  const auto scope = painter.scope();
  painter.clip(hole);  // exactly the pixels that the dark rectangles around it leave
  const Rect area{hole.x - 1, hole.y - 1, hole.width + 2, hole.height + 2};
  if (round) return painter.picture(ofDisc, area, {.tint = color});
  painter.picture(ofCorners, area, {.tint = color, .borders = Vec4(corner), .borderScale = cornerRadius / corner});
}

}  // namespace

void Spotlight::light(const Ref<SceneObject>& element) {
  target_ = element;
  area_.reset();
}

void Spotlight::light(Rect area) {
  target_ = {};
  area_ = area;
}

// The hole in this element's coordinates; nullopt if there is none.
std::optional<Rect> Spotlight::hole() const {
  const bool follows = target_ && target_->activeInTree() && target_->rectangle();
  if (!follows && !area_) return {};
  const auto own = [this](Vec2 point) { return Vec2(object().toLocal(Vec3(point, object().position().z))); };
  const Rect lit = follows ? boundsOf(*target_, target_->rectangle()->area()) : *area_;
  Vec2 half = glm::abs(own({lit.right(), lit.top()}) - own({lit.x, lit.y})) / 2.f + margin;
  if (round) half = Vec2(std::max(half.x, half.y));
  const Vec2 corner = own(lit.center()) - half;
  return Rect{corner.x, corner.y, 2 * half.x, 2 * half.y};
}

void Spotlight::draw(Painter& painter) const {
  const Rect all = rectangle().area();
  const Color dark = shown(color());
  const std::optional<Rect> lit = hole();
  if (!lit) return painter.rectangle(all, dark);
  const auto scope = painter.scope();
  painter.clip(all);
  const auto fill = [&](float left, float bottom, float right, float top) {
    if (right > left && top > bottom) painter.rectangle({left, bottom, right - left, top - bottom}, dark);
  };
  fill(all.x, all.y, all.right(), lit->y);
  fill(all.x, lit->top(), all.right(), all.top());
  fill(all.x, lit->y, lit->x, lit->top());
  fill(lit->right(), lit->y, all.right(), lit->top());
  drawRim(painter, *lit, round, dark);
}

bool Spotlight::isHit(Vec2 point) const {
  if (!Graphic::isHit(point)) return false;
  const std::optional<Rect> lit = open ? hole() : std::nullopt;
  if (!lit) return true;
  return round ? distance(point, lit->center()) > lit->width / 2 : !lit->contains(point);
}

}  // namespace engine
