// The base of everything that an interface element is made of: pictures, texts, controls, layouts. Adding one to an
// object makes it an element.
#pragma once

#include "engine/ui/rectangle.h"

namespace engine {

class Element : public Component {
  COMPONENT(Element, Component)

  Rectangle& rectangle() const { return *object().rectangle(); }

  // The room that it wants within the padding.
  virtual float wantedWidth() const { return 0; }
  virtual float wantedHeight(float) const { return 0; }
  // The least size of the whole element, and the padding that it gives to the content; none leaves that to others.
  virtual Vec2 leastSize() const { return Vec2(0); }
  virtual const Sides* padding() const { return nullptr; }
  // The part of spare room that it takes unless the rectangle says so.
  virtual float grow() const { return 0; }
  // Stands behind the other parts of the element.
  virtual bool isBackground() const { return false; }

 protected:
  void onAdded() override;
  void contentChanged() const { rectangle().contentChanged(); }
};

}  // namespace engine
