// Shows objects of the world within the interface: figures, particles, trails and rings anywhere below its object. They
// are drawn in the element's place in the drawing order, and clipped and faded with it. No camera sees them. Their
// sizes are those of the world, where a hero is about 1.5 high.
#pragma once

#include "engine/ui/element.h"

namespace engine {

class Showcase : public Element {
  COMPONENT(Showcase, Element)

  float zoom = 100;         // interface units per world unit
  Vec2 origin{0.5f, 0.5f};  // where the object's own position is shown, as shares of the rectangle from the lower left
  float pitch = 10;         // how far the view looks down, in degrees
  bool cut = false;         // clips the objects to the rectangle
  FIELDS(zoom, origin, pitch, cut)

  // Returns the showcase that contains an object; null if the object is seen by cameras.
  static Ref<Showcase> around(const SceneObject& object);
  // Converts a point of the world to the plane of the canvases, for labels that follow a figure.
  Vec2 shownAt(Vec3 world) const;

  void draw(Painter& painter) const override;

 private:
  Quat sight() const { return fromEuler(pitch, 0, 0); }
  Vec2 originPoint() const;
};

}  // namespace engine
