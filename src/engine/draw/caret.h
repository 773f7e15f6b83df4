// Converts between byte offsets in a text and positions in its layout.
#pragma once

#include "engine/draw/text_layout.h"

namespace engine {

// Returns the caret's position on the baseline, before the character at `offset`.
Vec2 caretAt(const TextLayout& layout, std::size_t offset);
// Returns the offset between two characters that is nearest to `point`.
std::size_t offsetAt(const TextLayout& layout, std::string_view text, Vec2 point);

// The part of one line that a range of the text takes.
struct LineRange {
  Vec2 start;
  float width;
};
std::vector<LineRange> lineRangesOf(const TextLayout& layout, std::size_t from, std::size_t to);

}  // namespace engine
