#include "engine/base/collate.h"

#include "engine/base/utf16.h"

namespace engine {

namespace {

// Returns a Latin letter in lower case without its accent, and other characters as they are: the code points of Korean
// and Chinese already have a suitable order.
char32_t plain(char32_t c) {
  constexpr std::string_view accented = "aaaaaaaceeeeiiiidnooooo*ouuuuyts";  // U+00C0 to U+00DF, and U+00E0 to U+00FF
  if (c >= 'A' && c <= 'Z') return c - 'A' + 'a';
  if (c >= 0xC0 && c < 0xFF && c != 0xD7 && c != 0xF7) return char32_t(accented[c & 0x1F]);
  return c;
}

}  // namespace

bool sortsBefore(std::string_view a, std::string_view b) {
  for (std::string_view restA = a, restB = b; !restA.empty() || !restB.empty();) {
    if (restA.empty() || restB.empty()) return restA.empty();
    const char32_t inA = plain(takeCharacter(restA)), inB = plain(takeCharacter(restB));
    if (inA != inB) return inA < inB;
  }
  return a < b;
}

}  // namespace engine
