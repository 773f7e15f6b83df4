#include "engine/draw/caret.h"

#include <algorithm>
#include <span>

namespace engine {

namespace {

constexpr float letterMiddle = 0.35f;  // above the baseline, in font sizes

bool isLast(const TextLayout& layout, const PlacedLine& line) { return &line == &layout.lines.back(); }

std::span<const PlacedCharacter> charactersOf(const TextLayout& layout, const PlacedLine& line) {
  const std::size_t end = isLast(layout, line) ? layout.characters.size() : (&line + 1)->first;
  return std::span(layout.characters).subspan(line.first, end - line.first);
}

Vec2 placeIn(const TextLayout& layout, const PlacedLine& line, std::size_t offset) {
  for (const PlacedCharacter& character : charactersOf(layout, line))
    if (character.offset >= offset) return character.position;
  return line.end;
}

}  // namespace

Vec2 caretAt(const TextLayout& layout, std::size_t offset) {
  const auto behind =
      std::ranges::upper_bound(layout.lines.begin() + 1, layout.lines.end(), offset, {}, &PlacedLine::offset);
  return placeIn(layout, *(behind - 1), offset);
}

std::size_t offsetAt(const TextLayout& layout, std::string_view text, Vec2 point) {
  const PlacedLine& line = *std::ranges::min_element(layout.lines, {}, [&](const PlacedLine& candidate) {
    return std::abs(candidate.end.y + letterMiddle * layout.fontSize - point.y);
  });
  const std::span<const PlacedCharacter> characters = charactersOf(layout, line);
  for (std::size_t i = 0; i < characters.size(); ++i) {
    const float right = i + 1 < characters.size() ? characters[i + 1].position.x : line.end.x;
    if (point.x < (characters[i].position.x + right) / 2) return characters[i].offset;
  }
  if (isLast(layout, line)) return text.size();
  // If the text was wrapped here, the offset behind the last character belongs to the next line. So the caret goes
  // before that character.
  const std::size_t next = (&line + 1)->offset;
  return text[next - 1] == '\n' || characters.empty() ? next - 1 : characters.back().offset;
}

std::vector<LineRange> lineRangesOf(const TextLayout& layout, std::size_t from, std::size_t to) {
  std::vector<LineRange> stretches;
  for (const PlacedLine& line : layout.lines) {
    const Vec2 start = placeIn(layout, line, from), end = placeIn(layout, line, to);
    if (end.x > start.x) stretches.push_back({start, end.x - start.x});
  }
  return stretches;
}

}  // namespace engine
