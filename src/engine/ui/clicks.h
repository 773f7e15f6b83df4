// For what all controls have in common when the player uses them, such as a sound.
#pragma once

#include "engine/base/event.h"

namespace engine {

// Raised before a usable control handles its click.
Event<>& onControlClicked();

}  // namespace engine
