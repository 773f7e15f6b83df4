// Converts between UTF-8, in which texts are kept, and UTF-16, in which the game measures, hashes and encrypts them.
// Invalid parts of a text are read as the replacement character, U+FFFD.
#pragma once

#include <cstddef>
#include <string>
#include <string_view>

namespace engine {

// Removes the first character of `text`, which must not be empty, and returns it.
char32_t takeCharacter(std::string_view& text);

std::u16string toUtf16(std::string_view text);
std::string toUtf8(std::u16string_view units);

// These count in UTF-16 code units.
std::size_t utf16Length(std::string_view text);
std::string utf16Substring(std::string_view text, std::size_t start, std::size_t count = std::string_view::npos);

// UTF-16 as bytes: little-endian, without a byte-order mark.
std::string toUtf16Bytes(std::string_view text);
std::string fromUtf16Bytes(std::string_view bytes);

}  // namespace engine
