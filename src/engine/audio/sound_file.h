// Reads OGG and WAV files. They can come from any server, so what a file says of itself is never trusted with memory.
#pragma once

#include <cstdint>
#include <stop_token>
#include <string_view>
#include <vector>

namespace engine {

// In seconds, as the file states it; 0 for what is no sound.
double lengthOfSound(std::string_view file);

// Left and right in turn, at the mixer's rate. Throws what is wrong with the file, also when it turns out longer than
// the budget allows; ends early, with what it has, when told to stop.
std::vector<std::int16_t> decodeSound(std::string_view file, const std::stop_token& stop = {});

}  // namespace engine
