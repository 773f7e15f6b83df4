// For what all controls have in common when the player uses them, such as a sound.
#pragma once

#include "engine/base/event.h"
#include "engine/base/ref.h"

namespace engine {

class Control;

// The one that a press would go to now; none when there is none.
Ref<Control> controlUnderPointer();

// Raised when a usable control has handled its click.
Event<>& onControlClicked();

}  // namespace engine
