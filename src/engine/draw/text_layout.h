// Layout of a text: the positions of its characters in a box. Lengths are interface units, so that a text breaks alike
// on every screen, also where nothing is drawn.
#pragma once

#include "engine/base/math.h"

#include <limits>
#include <optional>
#include <string_view>
#include <vector>

namespace engine {

enum class TextAlign {
  UpperLeft,
  UpperCenter,
  UpperRight,
  MiddleLeft,
  MiddleCenter,
  MiddleRight,
  LowerLeft,
  LowerCenter,
  LowerRight,
};

struct TextStyle {
  float size = 20;
  bool bold = false;
  TextAlign align = TextAlign::UpperLeft;
  float lineSpacing = 1;
  bool wrap = true;     // at the box's right edge
  bool marked = true;   // interprets <color> and <size>; otherwise they are shown as written
  float leastSize = 0;  // a text or word too large for the box shrinks to fit, but not below this; 0: never
  int mostLines = 0;    // text beyond this many lines is replaced by an ellipsis; 0: no limit

  bool operator==(const TextStyle&) const = default;
};

struct PlacedCharacter {
  char32_t character;
  std::size_t offset;  // of its first byte in the text
  Vec2 position;       // on the baseline, from the box's lower left
  float size;
  std::optional<Color> color;  // nullopt: the text's own
};

struct PlacedLine {
  std::size_t offset;  // of its first byte in the text
  std::size_t first;   // index of its first character in `TextLayout::characters`
  Vec2 end;            // behind its last character, on the baseline
};

struct TextLayout {
  std::vector<PlacedLine> lines;            // from the top; at least one
  std::vector<PlacedCharacter> characters;  // without line ends and others of no width
  Rect bounds;                              // of all rows together; may exceed the box
  Vec2 end{0};                              // where the next character would stand
  float fontSize = 0;                       // after shrinking
  bool bold = false;
};

TextLayout layOut(std::string_view text, const TextStyle& style, Vec2 box);

// Returns the size of a text that may be at most `width` wide.
Vec2 preferredSize(std::string_view text, const TextStyle& style, float width = std::numeric_limits<float>::infinity());
// The width below which words are cut.
float longestWord(std::string_view text, const TextStyle& style);

}  // namespace engine
