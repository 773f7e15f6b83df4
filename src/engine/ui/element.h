// The base of everything that an interface element is made of: pictures, texts, controls, layouts. Adding one to an
// object makes it an element.
#pragma once

#include "engine/ui/rectangle.h"
#include "engine/ui/theme.h"

namespace engine {

class Painter;

class Element : public Component {
  COMPONENT(Element, Component)

  Rectangle& rectangle() const { return *object().rectangle(); }

  // The room that it wants within the padding.
  virtual float wantedWidth() const { return 0; }
  virtual float wantedHeight(float) const { return 0; }
  // The width down to which it gives way in a row that is too narrow.
  virtual float leastWidth() const { return wantedWidth(); }
  // The part of spare room that it takes unless the rectangle says so.
  virtual float grow() const { return 0; }
  // The box that it draws round the content, which also sets the padding, the least size and the colour of texts.
  virtual const BoxLook* box() const { return nullptr; }
  virtual const Sides* padding() const { return box() ? &box()->padding : nullptr; }
  // The nearest box, its own or around it.
  const BoxLook& surroundings() const;

  // Drawing: `prepare` sets what holds for the whole element with all below it, in the canvas's coordinates; the other
  // two draw in the element's own, round the pivot, behind and before its children.
  virtual void prepare(Painter&) const {}
  virtual void draw(Painter&) const {}
  virtual void drawOver(Painter&) const {}
  virtual bool isBackground() const { return false; }  // drawn before the element's other parts
  virtual bool isShown() const { return isEnabled(); }
  // Its children neither show nor take the pointer outside of it.
  virtual bool clips() const { return false; }
  // Whether the pointer meets it at a point of its own coordinates that lies within the rectangle.
  virtual bool isHit(Vec2) const { return false; }
  // False when nothing below takes the pointer either.
  virtual bool letsPointerIn() const { return true; }

 protected:
  void onAdded() override;
  void contentChanged() const { rectangle().contentChanged(); }
};

}  // namespace engine
