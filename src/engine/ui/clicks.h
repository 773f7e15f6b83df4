// Functions for effects that all controls have in common, such as the sound of a click.
#pragma once

#include <cstdint>

#include "engine/base/event.h"
#include "engine/base/ref.h"

namespace engine {

class Control;

// The control that a press would go to now; null if there is none.
Ref<Control> controlUnderPointer();

// The frame in which the pointer was last pressed.
std::uint64_t frameOfPress();

// Raised when a usable control has handled its click.
Event<>& onControlClicked();

}  // namespace engine
