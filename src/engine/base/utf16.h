// Texts are UTF-8, but the game measures, hashes and enciphers them in 16-bit units. What is broken in a text reads as
// the replacement character, U+FFFD.
#pragma once

#include <cstddef>
#include <string>
#include <string_view>

namespace engine {

// Takes the first character off a text that isn't empty.
char32_t takeCharacter(std::string_view& text);

std::u16string toUtf16(std::string_view text);
std::string toUtf8(std::u16string_view units);

// Both count in 16-bit units.
std::size_t utf16Length(std::string_view text);
std::string utf16Substring(std::string_view text, std::size_t start, std::size_t count = std::string_view::npos);

// Low byte first, without a byte-order mark.
std::string toUtf16Bytes(std::string_view text);
std::string fromUtf16Bytes(std::string_view bytes);

}  // namespace engine
