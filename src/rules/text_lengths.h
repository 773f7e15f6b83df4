// How long the texts that players write may be, in 16-bit units (engine/base/utf16.h).
#pragma once

#include <cstddef>

namespace text_length {

inline constexpr std::size_t shortestName = 2, longestName = 12;  // of a player or a clan
inline constexpr std::size_t shortestReview = 4, longestReview = 128;
inline constexpr std::size_t longestChatLine = longestReview;  // the text REGISTER_COMMENT_ERROR_MAX tells both limits
inline constexpr std::size_t longestClanGreeting = 256;

}  // namespace text_length
