// The base of all that the player works with: buttons, switches, sliders, fields.
#pragma once

#include "engine/base/event.h"
#include "engine/scene/binding.h"
#include "engine/ui/graphic.h"
#include "engine/ui/pointer.h"

namespace engine {

class Control : public Graphic {
  COMPONENT(Control, Graphic)

  bool interactable() const { return interactable_; }
  void setInteractable(bool on) { interactable_ = on; }
  // Active, enabled and interactable.
  bool isUsable() const { return activeAndEnabled() && interactable_; }

  // Of its face; "none" for a control that is made of its other parts alone. One beside an Image begins so.
  void setStyle(const std::string& style);
  const BoxLook* box() const override;

  // A control that is switched off still shows its face and covers what lies below.
  bool isShown() const override { return true; }
  bool isHit(Vec2 point) const override;
  void prepare(Painter& painter) const override;
  void draw(Painter& painter) const override;
  bool isBackground() const override { return true; }

  // The player's last press went to it, or no longer does.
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
