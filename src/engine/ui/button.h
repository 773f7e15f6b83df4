// Calls something when it is pressed: what the template names, then what code has added.
#pragma once

#include "engine/ui/control.h"

namespace engine {

class Button : public Control {
  COMPONENT(Button, Control)

  Event<> clicked;
  // What a click does, whether or not the button can be used now.
  void press();

  void onPointerClick(const PointerEvent&) override {
    if (isUsable()) press();
  }

  FIELDS((click_, "click"))

 protected:
  std::string usualStyle() const override { return "button"; }

 private:
  Bindings click_;
};

}  // namespace engine
