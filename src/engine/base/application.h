// Who this program is: names its folders and tells servers and stores its version.
#pragma once

#include <string_view>

namespace engine {

inline constexpr std::string_view applicationName = "spilled-ink";
// The day of its last change, as in "26.12.29", and the oldest that may play at the server which this one brings along.
// Nobody has to think of them: tools/version writes them at each build.
extern const std::string_view applicationVersion, oldestApplication;

}  // namespace engine
