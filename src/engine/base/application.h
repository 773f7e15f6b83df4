// Who this program is: names its folders and tells servers and stores its version.
#pragma once

#include <string_view>

namespace engine {

inline constexpr std::string_view applicationName = "spilled-ink";
// The day of the last commit, as in "26.12.29"; tools/version writes it at each build. Client and server must have the
// same.
extern const std::string_view applicationVersion;

}  // namespace engine
