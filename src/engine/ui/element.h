// Base class of the components that make up an interface element: pictures, texts, controls, layouts. Adding one to an
// object makes that an interface element.
#pragma once

#include "engine/ui/rectangle.h"
#include "engine/ui/theme.h"

namespace engine {

class Painter;

class Element : public Component {
  COMPONENT(Element, Component)

  Rectangle& rectangle() const { return *object().rectangle(); }

  // The preferred size, without the padding.
  virtual float wantedWidth() const { return 0; }
  virtual float wantedHeight(float) const { return 0; }
  // The minimum width, to which the element shrinks in a row that is too narrow.
  virtual float leastWidth() const { return wantedWidth(); }
  // The share of spare space that the element takes in a row or column, unless its rectangle sets one.
  virtual float grow() const { return 0; }
  // The box that is drawn behind the content. It also sets the padding, the minimum size and the colour of texts.
  virtual const BoxLook* box() const { return nullptr; }
  virtual const Sides* padding() const { return box() ? &box()->padding : nullptr; }
  // The nearest box: the element's own, or that of a parent.
  const BoxLook& surroundings() const;

  // Drawing: `prepare` sets what applies to the element and everything below it, in canvas coordinates. `draw` paints
  // behind the children and `drawOver` above them, both in the element's coordinates, whose origin is the pivot.
  virtual void prepare(Painter&) const {}
  virtual void draw(Painter&) const {}
  virtual void drawOver(Painter&) const {}
  virtual bool isBackground() const { return false; }  // whether it is drawn before the object's other elements
  virtual bool isShown() const { return isEnabled(); }
  // Whether children are clipped to the rectangle, both in drawing and for pointer events.
  virtual bool clips() const { return false; }
  // Whether the element takes pointer events at a point within its rectangle, given in its own coordinates.
  virtual bool isHit(Vec2) const { return false; }
  // False if neither this element nor anything below it takes pointer events.
  virtual bool letsPointerIn() const { return true; }

 protected:
  void onAdded() override;
  void contentChanged() const { rectangle().contentChanged(); }
};

}  // namespace engine
