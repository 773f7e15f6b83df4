// Darkens its rectangle except for a hole. Pointer events only reach the elements below through the hole.
#pragma once

#include "engine/ui/graphic.h"

namespace engine {

class Spotlight : public Graphic {
  COMPONENT(Spotlight, Graphic)

  bool round = false;
  float margin = 8;  // units between the highlighted area and the edge of the hole
  bool open = true;  // if false, the hole doesn't let pointer events through
  FIELDS(round, margin, open, (target_, "target"))

  // Highlights an element. The hole follows it, and closes while it is hidden.
  void light(const Ref<SceneObject>& element);
  // Highlights an area on the plane of the canvases.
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
