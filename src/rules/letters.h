// Letters in the mailbox.
#pragma once

#include <chrono>

namespace letter {

inline constexpr std::chrono::days kept(30);  // what hasn't been taken by then is gone

}  // namespace letter
