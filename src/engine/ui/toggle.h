// Switch, or another control that stays on when pressed. It shows its child "On" while on, and its child "Off" while
// off, if these exist.
#pragma once

#include "engine/ui/control.h"

namespace engine {

class Toggle;

// Allows at most one of the toggles below its object to be on.
class ToggleGroup : public Component {
  COMPONENT(ToggleGroup, Component)

  bool mayBeOff = false;  // whether the player can switch off the one that is on
  FIELDS(mayBeOff)

  Ref<Toggle> chosen() const;

 private:
  friend class Toggle;
  std::vector<Ref<Toggle>> members() const;
};

class Toggle : public Control {
  COMPONENT(Toggle, Control)

  // Raised by every change, also those made by code.
  Event<bool> changed;

  bool isOn() const override { return on_; }
  void setOn(bool on);

  const Sides* padding() const override;
  void onCreated() override { showMarks(); }
  void onPointerClick(const PointerEvent&) override;
  void draw(Painter& painter) const override;

  FIELDS((on_, "on"), (change_, "change"))

 protected:
  std::string usualStyle() const override { return "switch"; }

 private:
  void showMarks();

  bool on_ = false;
  Bindings change_;
};

}  // namespace engine
