#include "engine/ui/image.h"

#include "engine/draw/painter.h"

namespace engine {

REGISTER(Image)

namespace {

// With `solidTouch`, pixels below this alpha don't take pointer events.
constexpr float leastSolid = 0.1f;

}  // namespace

void Image::setSprite(const Ref<Sprite>& sprite) {
  if (sprite_ == sprite) return;
  sprite_ = sprite;
  contentChanged();
}

void Image::setNativeSize() {
  if (sprite_) rectangle().setSize(pictureSize());
}

Vec2 Image::pictureSize() const {
  if (!sprite_) return Vec2(0);
  return paper_ ? sprite_->cutoutSize() : sprite_->size();
}

// With Fit::whole, the height shrinks with the width.
float Image::wantedHeight(float width) const {
  const Vec2 size = pictureSize();
  return fit_ == Fit::whole && size.x > width && size.x > 0 ? size.y * width / size.x : size.y;
}

// The rectangle that the picture fills, relative to the pivot.
Rect Image::place() const {
  const Rect room = rectangle().inner();
  const Vec2 size = pictureSize();
  if (fit_ == Fit::stretch || sprite_->borders != Vec4(0) || size.x <= 0 || size.y <= 0) return room;
  const float across = room.width / size.x, up = room.height / size.y;
  const Vec2 fitted = size * (fit_ == Fit::whole ? std::min(across, up) : std::max(across, up));
  return {room.center().x - fitted.x / 2, room.center().y - fitted.y / 2, fitted.x, fitted.y};
}

void Image::draw(Painter& painter) const {
  if (!sprite_ || fill_ <= 0 || !painter.shows(place())) return;
  PictureStyle style{.tint = shown(color()),
                     .borders = sprite_->borders,
                     .borderScale = 1 / sprite_->scale,
                     .grey = isGrey(),
                     .flipped = flip_};
  if (fill_ < 1) {
    constexpr PictureFill::Way ways[] = {PictureFill::Horizontal, PictureFill::Vertical, PictureFill::Radial};
    style.fill = {ways[int(way_)], fill_};
  }
  if (fit_ != Fit::cut) return painter.picture(picture(), place(), style);
  const auto scope = painter.scope();
  painter.clip(rectangle().inner());
  painter.picture(picture(), place(), style);
}

bool Image::isHit(Vec2 point) const {
  if (!Graphic::isHit(point)) return false;
  if (!solidTouch_ || !sprite_) return true;
  const Rect area = place();
  const Vec2 share = (point - Vec2(area.x, area.y)) / Vec2(area.width, area.height);
  const PackedBitmap& shown = picture();
  if (!area.contains(point) || shown.empty()) return false;
  const auto nearest = [](float part, int size) { return std::clamp(int(part * float(size)), 0, size - 1); };
  const Pixel pixel =
      shown.pixel(nearest(flip_ ? 1 - share.x : share.x, shown.width()), nearest(1 - share.y, shown.height()));
  return toColor(pixel).a >= leastSolid;
}

}  // namespace engine
