// Letters in the mailbox.
#pragma once

#include <chrono>

namespace letter {

inline constexpr std::chrono::days kept(30);  // after this time letters are deleted, with their gifts

}  // namespace letter
