// Turns OGG and WAV files into samples. The libraries that do so trust what they read: see engine/opener/opener.h.
#pragma once

#include <cstdint>
#include <string_view>
#include <vector>

namespace engine {

// Left and right in turn, at the mixer's rate. Throws what is wrong with the file, also when it turns out longer than
// the budget allows.
std::vector<std::int16_t> readSound(std::string_view file);

}  // namespace engine
