#pragma once

#include <string_view>

namespace engine {

// In seconds, as an OGG or WAV file states it; reading that is harmless, whatever the file holds. Throws what its
// author should know when it is none.
double lengthOfSound(std::string_view file);

}  // namespace engine
