// Shows a picture. Without one, nothing is drawn, but the element keeps its place and takes pointer events.
#pragma once

#include "engine/data/pictures.h"
#include "engine/ui/graphic.h"

namespace engine {

class Image : public Graphic {
  COMPONENT(Image, Graphic)

  const Ref<Sprite>& sprite() const { return sprite_; }
  void setSprite(const Ref<Sprite>& sprite);
  bool isPaper() const { return paper_; }
  // Sets the element's size to that of the picture.
  void setNativeSize();

  // The share of the picture that is visible, from 0 to 1, as for a progress bar.
  float fill() const { return fill_; }
  void setFill(float amount) { fill_ = clamp01(amount); }

  float wantedWidth() const override { return pictureSize().x; }
  float wantedHeight(float width) const override;
  void draw(Painter& painter) const override;
  bool isHit(Vec2 point) const override;

  // How the picture fills the element: `whole` scales it to fit, `stretch` distorts it, `cut` fills the element and
  // crops the rest. Pictures with borders are always stretched.
  enum class Fit { whole, stretch, cut };
  // The side where the fill begins. `radial` runs clockwise from the top.
  enum class Way { left, top, radial };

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
  bool paper_ = false;       // drawn with the paper edge that figures have
  bool solidTouch_ = false;  // transparent parts of the picture don't take pointer events
};

}  // namespace engine
