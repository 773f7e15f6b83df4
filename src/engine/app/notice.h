// Tells the player something in a window of its own, for when the game's can't be opened.
#pragma once

#include <string>

namespace engine {

// Returns when the player has read it, at once where there is no display.
void showNotice(const std::string& title, const std::string& text);

}  // namespace engine
