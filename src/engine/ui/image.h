// A picture. Without one nothing is drawn, though the element stays and takes the pointer.
#pragma once

#include "engine/data/pictures.h"
#include "engine/ui/graphic.h"

namespace engine {

class Image : public Graphic {
  COMPONENT(Image, Graphic)

  const Ref<Sprite>& sprite() const { return sprite_; }
  void setSprite(const Ref<Sprite>& sprite);
  bool isPaper() const { return paper_; }
  // Makes the element as large as the picture is by itself.
  void setNativeSize();

  // The part of the picture that shows, from 0 to 1.
  float fill() const { return fill_; }
  void setFill(float amount) { fill_ = clamp01(amount); }

  float wantedWidth() const override { return pictureSize().x; }
  float wantedHeight(float width) const override;
  void draw(Painter& painter) const override;
  bool isHit(Vec2 point) const override;

  // How the picture fills its place: whole, and as large as fits; stretched; or cut off where it is too large. One with
  // borders is always stretched.
  enum class Fit { whole, stretch, cut };
  // From where the fill begins. `radial` runs clockwise from the top.
  enum class Way { left, right, bottom, top, radial };

  FIELDS((sprite_, "sprite"), (fill_, "fill"), (way_, "way"), (fit_, "fit"), (flip_, "flip"), (paper_, "paper"),
         (solidTouch_, "solidTouch"))

 private:
  const PackedBitmap& picture() const { return paper_ ? sprite_->cutout() : sprite_->bitmap(); }
  Vec2 pictureSize() const;
  Rect place() const;

  Ref<Sprite> sprite_;
  float fill_ = 1;
  Way way_ = Way::left;
  Fit fit_ = Fit::whole;
  bool flip_ = false;
  bool paper_ = false;       // with the cut-out edge that figures have
  bool solidTouch_ = false;  // only where the picture isn't transparent does it take the pointer
};

}  // namespace engine
