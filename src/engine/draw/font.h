// Glyphs of the interface's font, regular and bold, for all languages of the game.
#pragma once

#include "engine/draw/mask.h"

#include <optional>
#include <string>
#include <string_view>

namespace engine {

// Distance between the rows of a text at a line spacing of 1, as a multiple of the font size.
inline constexpr float lineHeight = 1.25f;
// Distance of the baseline from a row's upper edge, as a multiple of the font size. Capitals and Korean syllables are
// in the row's middle.
inline constexpr float baseline = 0.99f;

// Returns the distance to the next character; all digits have the same width. nullopt if the font lacks the character.
std::optional<float> characterAdvance(char32_t character, float size, bool bold = false);
// Returns the text without the characters that the font lacks, such as emoji, and without joiners and variation
// selectors.
std::string drawable(std::string_view text);

struct GlyphKey {
  char32_t character = 0;
  int halfPixels = 0;  // the font size, in half pixels
  int phase = 0;       // position right of a whole pixel, in quarters
  int outline = 0;     // added on all sides, in quarter pixels
  int bold = 0;        // 0 or 1

  bool operator==(const GlyphKey&) const = default;
};

// A rendered character. `left` and `top` are the mask's offset from the pen position, in pixels, y down.
struct Glyph {
  Mask mask;
  int left = 0, top = 0;
};
// The reference is valid until the next call.
const Glyph& glyphFor(const GlyphKey& key);

}  // namespace engine
