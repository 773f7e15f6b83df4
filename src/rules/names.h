// Names of players and clans must contain enough letters that others can read and pronounce them. Their length is
// limited in rules/text_lengths.h.
#pragma once

#include <algorithm>
#include <iterator>
#include <string_view>

#include "rules/text_lengths.h"

namespace names {

// Whether a UTF-16 unit counts as a letter, of any script, or as a digit. Punctuation, spaces, symbols and emoji don't.
constexpr bool isLetter(char16_t unit) {
  struct Range {
    char16_t first, last;
  };
  constexpr Range others[] = {{0, u'/'},        {u':', u'@'},     {u'[', u'`'},     {u'{', 0xBF},     {0xD7, 0xD7},
                              {0xF7, 0xF7},     {0x2000, 0x2BFF}, {0x3000, 0x3004}, {0x3008, 0x3020}, {0x3030, 0x3030},
                              {0xD83C, 0xD83E}, {0xDC00, 0xF8FF}, {0xFE00, 0xFE6F}, {0xFF00, 0xFF0F}, {0xFF1A, 0xFF20},
                              {0xFF3B, 0xFF40}, {0xFF5B, 0xFF65}, {0xFFE0, 0xFFFF}};
  return std::none_of(std::begin(others), std::end(others),
                      [unit](const Range& range) { return unit >= range.first && unit <= range.last; });
}

constexpr bool isReadable(std::u16string_view name) {
  return std::count_if(name.begin(), name.end(), isLetter) >= std::ptrdiff_t(text_length::shortestName);
}

}  // namespace names
