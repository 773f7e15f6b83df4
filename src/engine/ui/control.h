// Base class of the elements that the player operates: buttons, switches, sliders, text fields.
#pragma once

#include "engine/scene/binding.h"
#include "engine/ui/graphic.h"
#include "engine/ui/pointer.h"

namespace engine {

class Control : public Graphic {
  COMPONENT(Control, Graphic)

  bool interactable() const { return interactable_; }
  void setInteractable(bool on) { interactable_ = on; }
  // Whether the control is active, enabled and interactable.
  bool isUsable() const { return activeAndEnabled() && interactable_; }

  // Sets the style of the face. "none": no face, only the object's other components are drawn; default if there is an
  // Image.
  void setStyle(const std::string& style);
  const BoxLook* box() const override;

  // A disabled control is still drawn and covers what is below it.
  bool isShown() const override { return true; }
  bool isHit(Vec2 point) const override;
  void prepare(Painter& painter) const override;
  void draw(Painter& painter) const override;
  bool isBackground() const override { return true; }

  // Called when this control becomes `selectedControl()`, as by a press on it, and when it no longer is.
  virtual void onSelected() {}
  virtual void onDeselected() {}

  void onPointerDown(const PointerEvent&) override { pressed_ = true; }
  void onPointerUp(const PointerEvent&) override { pressed_ = false; }
  void onDisabled() override { pressed_ = false; }

  FIELDS((interactable_, "interactable"), (style_, "style"))

 protected:
  virtual std::string usualStyle() const { return "none"; }
  std::string style() const;
  virtual bool isOn() const { return false; }
  bool isPressed() const { return pressed_ && isUsable(); }
  Color usualColor() const override;

 private:
  float sinks() const;

  bool interactable_ = true;
  std::optional<std::string> style_;
  bool pressed_ = false;
};

}  // namespace engine
