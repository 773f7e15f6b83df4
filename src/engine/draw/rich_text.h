// Texts with marks for parts of them: <color=#RRGGBB[AA]|name> and <size=n>, nested, values with or without quotes.
// Players' names get into such texts, so nothing in them can fail: what isn't a mark stands as it is, a mark that
// closes nothing is dropped, and one that is never closed holds to the end.
#pragma once

#include "engine/base/math.h"

#include <optional>
#include <string_view>
#include <vector>

namespace engine {

// A word joiner. Behind a "<" it marks the "<" as an ordinary letter, and isn't drawn itself.
inline constexpr std::string_view noMark = "\u2060";

struct RichCharacter {
  char32_t character;
  std::size_t offset;         // of its first byte in the text
  std::optional<float> size;  // nullopt: the text's own size
  std::optional<Color> color;
};

std::vector<RichCharacter> parseRichText(std::string_view text);
// Returns the characters without interpreting marks. Only `noMark` behind a "<" is left out.
std::vector<RichCharacter> parsePlainText(std::string_view text);

}  // namespace engine
