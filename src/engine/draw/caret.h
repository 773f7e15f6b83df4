// Between places in a text, counted in bytes, and places in its layout.
#pragma once

#include "engine/draw/text_layout.h"

namespace engine {

// On the line under the letters, before the character at that offset.
Vec2 caretAt(const TextLayout& layout, std::size_t offset);
// The place between two characters that is nearest to a point.
std::size_t offsetAt(const TextLayout& layout, std::string_view text, Vec2 point);

// The part of one line that a range of the text takes.
struct Stretch {
  Vec2 start;
  float width;
};
std::vector<Stretch> stretchesOf(const TextLayout& layout, std::size_t from, std::size_t to);

}  // namespace engine
