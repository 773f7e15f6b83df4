// Darkens its rectangle but for a hole, through which alone the pointer reaches what lies below.
#pragma once

#include "engine/ui/graphic.h"

namespace engine {

class Spotlight : public Graphic {
  COMPONENT(Spotlight, Graphic)

  bool round = false;
  float margin = 8;  // by which the hole is larger on every side than what it shows
  bool open = true;  // else the hole only shows, and takes the pointer like the rest
  FIELDS(round, margin, open, (target_, "target"))

  // The hole follows the element wherever it goes, and closes while that is hidden.
  void light(const Ref<SceneObject>& element);
  // On the plane of the canvases.
  void light(Rect area);
  void darken() { light(Ref<SceneObject>()); }

  void draw(Painter& painter) const override;
  bool isHit(Vec2 point) const override;

 protected:
  Color usualColor() const override { return Color::rgb(0x10151F, 0.7f); }

 private:
  std::optional<Rect> hole() const;

  Ref<SceneObject> target_;
  std::optional<Rect> area_;
};

}  // namespace engine
