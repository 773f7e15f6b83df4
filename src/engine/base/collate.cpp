#include "engine/base/collate.h"

#include "engine/base/utf16.h"

namespace engine {

namespace {

// The plain small letter behind a Latin one. Korean and Chinese characters stand in a fitting order as they are.
char32_t plain(char32_t c) {
  constexpr std::string_view accented = "aaaaaaaceeeeiiiidnooooo*ouuuuyts";  // from U+00C0 on, again from U+00E0 on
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
