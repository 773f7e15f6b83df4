// The base of all that draws: panels, pictures, texts and controls.
#pragma once

#include "engine/ui/element.h"
#include "engine/view/material.h"

namespace engine {

enum class TimeKind { Game, Real };

class Graphic : public Element {
  COMPONENT(Graphic, Element)

  // Begins as the style has it.
  Color color() const { return color_ ? color_->value : usualColor(); }
  void setColor(Color color) { color_ = ThemeColor{color}; }
  void setAlpha(float alpha) { setColor(color().withAlpha(alpha)); }

  // How much of it shows, whatever the colour; `fade` gets there in that time.
  float alpha() const;
  void fade(float to, float seconds, TimeKind time = TimeKind::Game);

  // None: as it is. The built-in material "grey" takes the colour out of it.
  const Ref<Material>& material() const { return material_; }
  void setMaterial(const Ref<Material>& material) { material_ = material; }

  // Whether it takes the pointer from what lies below. Left out, texts do so only for an object that handles it.
  void setTouch(bool on) { touch_ = on; }
  bool isHit(Vec2 point) const override;

  FIELDS((color_, "color"), (alpha_, "alpha"), (material_, "material"), (touch_, "touch"))

 protected:
  virtual Color usualColor() const { return {}; }
  virtual bool usuallyTouched() const { return true; }
  bool isTouched() const { return touch_.value_or(usuallyTouched()); }
  bool isGrey() const { return material_ && material_->shader == "grey"; }
  // A colour as it is drawn now.
  Color shown(Color color) const;
  // A box of the theme in this one's colour; `sunk` is how far it is pressed down.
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
