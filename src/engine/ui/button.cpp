#include "engine/ui/button.h"

namespace engine {

REGISTER(Button)

void Button::press() {
  const Ref<Button> self(this);  // the first action may destroy the button
  callAll(click_);
  if (self) clicked();
}

}  // namespace engine
