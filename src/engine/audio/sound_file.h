// Decoding of OGG files.
#pragma once

#include <cstdint>
#include <string_view>
#include <vector>

namespace engine {

// Both throw if the file is invalid.
double lengthOfSound(std::string_view file);  // in seconds
// Returns the samples, left and right in turn, at the mixer's rate.
std::vector<std::int16_t> readSound(std::string_view file);

}  // namespace engine
