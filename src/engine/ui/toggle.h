// A switch, or any control that stays on once it is pressed. Its children "On" and "Off", if it has them, show in turn.
#pragma once

#include "engine/ui/control.h"

namespace engine {

class Toggle;

// Of the toggles below its object at most one is on.
class ToggleGroup : public Component {
  COMPONENT(ToggleGroup, Component)

  bool mayBeOff = false;  // whether the one that is on can be switched off by the player
  FIELDS(mayBeOff)

  Ref<Toggle> chosen() const;

 private:
  friend class Toggle;
  std::vector<Ref<Toggle>> members() const;
};

class Toggle : public Control {
  COMPONENT(Toggle, Control)

  // Raised by every change, whoever makes it.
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
