// Button. A click calls first the operations that the template names, then the listeners that code has added.
#pragma once

#include "engine/ui/control.h"

namespace engine {

class Button : public Control {
  COMPONENT(Button, Control)

  Event<> clicked;
  // Calls the operations and listeners as a click does, even if the button is disabled.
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
