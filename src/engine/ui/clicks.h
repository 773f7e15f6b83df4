// For what all controls have in common when the player uses them, such as a sound.
#pragma once

#include "engine/base/event.h"
#include "engine/base/ref.h"

namespace engine {

class Control;

// The one that a press would go to now; none when there is none.
Ref<Control> controlUnderPointer();

// For whom the present call runs: the control whose click is being handled, or the one that whoever calls later names.
// What the click leads to can so make it wait (control.h), through a question in between too.
Ref<Control> pressedControl();
class OnBehalfOf {
 public:
  explicit OnBehalfOf(const Ref<Control>& control);
  ~OnBehalfOf();
  OnBehalfOf(const OnBehalfOf&) = delete;

 private:
  const Ref<Control> before_;
};

// Raised when a usable control has handled its click.
Event<>& onControlClicked();

}  // namespace engine
