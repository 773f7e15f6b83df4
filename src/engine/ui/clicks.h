// Functions for effects that all controls have in common, such as the sound of a click.
#pragma once

#include "engine/base/event.h"
#include "engine/base/ref.h"

namespace engine {

class Control;

// The control that a press would go to now; null if there is none.
Ref<Control> controlUnderPointer();

// Keeps the current press from becoming a click. For controls that act as soon as they are pressed.
void cancelClick();

// Raised when a usable control has handled its click, or a press on which it acts.
Event<>& onControlClicked();

}  // namespace engine
