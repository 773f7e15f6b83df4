// For what all controls have in common when the player uses them, such as a sound.
#pragma once

#include "engine/base/event.h"

namespace engine {

// Raised when a usable control has handled its click.
Event<>& onControlClicked();

}  // namespace engine
