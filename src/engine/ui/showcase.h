// Things of the world within the interface: figures, particles, trails and rings that stand anywhere below its object
// are drawn here, in the element's turn and clipped and faded as it is. No camera sees them. They keep the measures of
// the world, where a hero is some 1.5 high.
#pragma once

#include "engine/ui/element.h"

namespace engine {

class Showcase : public Element {
  COMPONENT(Showcase, Element)

  float zoom = 100;         // units of the interface for one of the world
  Vec2 origin{0.5f, 0.5f};  // where its object's own place shows, as a share of the rectangle from the lower left
  float pitch = 10;         // degrees from above
  bool cut = false;         // nothing shows outside the rectangle
  FIELDS(zoom, origin, pitch, cut)

  // The one that shows an object; none for what cameras see.
  static Ref<Showcase> around(const SceneObject& object);
  // Where a point of the world shows, on the plane of the canvases: for labels that follow a figure.
  Vec2 shownAt(Vec3 world) const;

  void draw(Painter& painter) const override;

 private:
  Quat sight() const { return fromEuler(pitch, 0, 0); }
  Vec2 originPoint() const;
};

}  // namespace engine
