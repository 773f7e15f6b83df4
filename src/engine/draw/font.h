// The letters of the interface, in a regular and a bold cut, for all languages of the game.
#pragma once

#include "engine/draw/mask.h"

#include <optional>
#include <string>
#include <string_view>

namespace engine {

// In parts of the font size. The rows of a text stand this far apart at a line spacing of 1.
inline constexpr float lineHeight = 1.25f;
// From the upper edge of a row to the line that the letters stand on: capitals and syllables sit in the row's middle.
inline constexpr float baseline = 0.99f;

// How far the next character is from this one; digits are all of one width. None when the font lacks the character.
std::optional<float> characterAdvance(char32_t character, float size, bool bold = false);
// The text without what the font lacks, such as emoji, and without what only joins or varies those.
std::string drawable(std::string_view text);

struct GlyphKey {
  char32_t character = 0;
  int halfPixels = 0;  // the size
  int phase = 0;       // how far right of a whole pixel it stands, in quarters
  int outline = 0;     // added on all sides, in quarter pixels
  int bold = 0;        // or 1

  bool operator==(const GlyphKey&) const = default;
};

// A character ready to be drawn. Left and top tell its place from the point where it stands, in pixels, y down.
struct Glyph {
  Mask mask;
  int left = 0, top = 0;
};
// The reference holds until the next call.
const Glyph& glyphFor(const GlyphKey& key);

}  // namespace engine
