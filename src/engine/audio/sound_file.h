// OGG files.
#pragma once

#include <cstdint>
#include <string_view>
#include <vector>

namespace engine {

// Both throw what is wrong with the file.
double lengthOfSound(std::string_view file);  // in seconds
// Left and right in turn, at the mixer's rate.
std::vector<std::int16_t> readSound(std::string_view file);

}  // namespace engine
