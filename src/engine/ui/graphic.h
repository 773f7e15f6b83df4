// Base class of the elements that draw something: panels, pictures, texts and controls.
#pragma once

#include "engine/ui/element.h"
#include "engine/view/material.h"

namespace engine {

enum class TimeKind { Game, Real };

class Graphic : public Element {
  COMPONENT(Graphic, Element)

  // The colour; by default that of the style.
  Color color() const { return color_ ? color_->value : usualColor(); }
  void setColor(Color color) { color_ = ThemeColor{color}; }
  void setAlpha(float alpha) { setColor(color().withAlpha(alpha)); }

  // Opacity, multiplied with the colour's own alpha. `fade` changes it gradually to `to`.
  float alpha() const;
  void fade(float to, float seconds, TimeKind time = TimeKind::Game);

  // Optional; changes the colours. The built-in material "grey" removes them.
  const Ref<Material>& material() const { return material_; }
  void setMaterial(const Ref<Material>& material) { material_ = material; }

  // Whether the element takes pointer events, which then don't reach what is below it. By default all do except texts,
  // which only do if a component of their object handles such events.
  bool isHit(Vec2 point) const override;

  FIELDS((color_, "color"), (alpha_, "alpha"), (material_, "material"), (touch_, "touch"))

 protected:
  virtual Color usualColor() const { return {}; }
  virtual bool takesPointerByDefault() const { return true; }
  bool takesPointer() const { return touch_.value_or(takesPointerByDefault()); }
  bool isGrey() const { return material_ && material_->shader == "grey"; }
  // Returns a colour as it is drawn now, with opacity and material applied.
  Color shown(Color color) const;
  // Draws a box of the theme in this element's colour. `sunk` is how far the box is pressed down, in units.
  void drawBox(Painter& painter, Rect area, const BoxLook& look, float sunk = 0) const;

 private:
  struct Fade {
    float from, to;
    double start;
    float seconds;
    TimeKind time;
  };

  std::optional<ThemeColor> color_;
  mutable float alpha_ = 1;
  mutable std::optional<Fade> fade_;
  Ref<Material> material_;
  std::optional<bool> touch_;
};

}  // namespace engine
