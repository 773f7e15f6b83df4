// The game shows a text that there isn't as an empty one. Tests and the tour want to hear of it.
#pragma once

#include <string_view>

inline void (*whenTextIsMissing)(std::string_view key) = nullptr;
