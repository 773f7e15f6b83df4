// Name and version of the program. Its data and cache folders have the same name.
#pragma once

#include <string_view>

namespace engine {

inline constexpr std::string_view applicationName = "spilled-ink";
// The time of the last commit, as in "26.365.541"; tools/version writes it at each build. Client and server must have
// the same version.
extern const std::string_view applicationVersion;

}  // namespace engine
