#include "engine/ui/button.h"

namespace engine {

REGISTER(Button)

void Button::press() {
  const Ref<Button> self(this);  // the first action may be the end of it
  callAll(click_);
  if (self) clicked();
}

}  // namespace engine
