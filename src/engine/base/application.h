// Who this program is: names its folders and tells servers and stores its version.
#pragma once

#include <string_view>

namespace engine {

inline constexpr std::string_view applicationName = "spilled-ink";
inline constexpr std::string_view applicationVersion = "1.0.0";  // three numbers, each below 1000

}  // namespace engine
