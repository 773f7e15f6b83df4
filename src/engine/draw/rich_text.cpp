#include "engine/draw/rich_text.h"

#include "engine/base/text.h"
#include "engine/base/utf16.h"

#include <charconv>

namespace engine {

namespace {

constexpr std::size_t longestMark = 48;

// Returns the character at `at`, and moves `at` behind it.
char32_t characterAt(std::string_view text, std::size_t& at) {
  std::string_view rest = text.substr(at);
  const char32_t character = takeCharacter(rest);
  at = text.size() - rest.size();
  return character;
}

struct Mark {
  enum Kind { Color, Size } kind;
  bool closes;
  std::string_view value;
  std::size_t length;
};

bool startsWithWord(std::string_view text, std::string_view word) {
  return sameIgnoringCase(text.substr(0, word.size()), word);
}

std::optional<Mark> markAt(std::string_view text) {
  if (!text.starts_with('<')) return std::nullopt;
  const std::size_t end = text.substr(0, longestMark).find_first_of("<>", 1);
  if (end == text.npos || text[end] == '<') return std::nullopt;
  std::string_view inside = text.substr(1, end - 1);
  const bool closes = inside.starts_with('/');
  if (closes) inside.remove_prefix(1);

  Mark mark{Mark::Color, closes, {}, end + 1};
  if (startsWithWord(inside, "color")) {
    inside.remove_prefix(5);
  } else if (startsWithWord(inside, "size")) {
    mark.kind = Mark::Size;
    inside.remove_prefix(4);
  } else {
    return std::nullopt;
  }
  if (closes) return inside.empty() ? std::optional(mark) : std::nullopt;
  if (!inside.starts_with('=')) return std::nullopt;
  inside.remove_prefix(1);
  if (inside.size() >= 2 && (inside.front() == '"' || inside.front() == '\'') && inside.back() == inside.front())
    inside = inside.substr(1, inside.size() - 2);
  mark.value = inside;
  return mark;
}

std::optional<float> parseSize(std::string_view text) {
  float size = 0;
  const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), size);
  const bool whole = error == std::errc() && end == text.data() + text.size();
  return whole && size > 0 ? std::optional(size) : std::nullopt;
}

// The open marks of one kind. A value that can't be read changes nothing, but is closed like any other.
template <class Value>
class Nested {
 public:
  std::optional<Value> current() const { return open_.empty() ? std::nullopt : open_.back(); }
  void begin(std::optional<Value> value) { open_.push_back(value ? value : current()); }
  void end() {
    if (!open_.empty()) open_.pop_back();
  }

 private:
  std::vector<std::optional<Value>> open_;
};

}  // namespace

std::vector<RichCharacter> parseRichText(std::string_view text) {
  std::vector<RichCharacter> characters;
  Nested<Color> colors;
  Nested<float> sizes;
  for (std::size_t at = 0; at < text.size();) {
    if (const auto mark = markAt(text.substr(at))) {
      at += mark->length;
      if (mark->kind == Mark::Color)
        mark->closes ? colors.end() : colors.begin(Color::parse(mark->value));
      else
        mark->closes ? sizes.end() : sizes.begin(parseSize(mark->value));
      continue;
    }
    const std::size_t offset = at;
    const char32_t character = characterAt(text, at);
    if (character == '<' && text.substr(at).starts_with(noMark)) at += noMark.size();
    characters.push_back({character, offset, sizes.current(), colors.current()});
  }
  return characters;
}

std::vector<RichCharacter> parsePlainText(std::string_view text) {
  std::vector<RichCharacter> characters;
  for (std::size_t at = 0; at < text.size();) {
    const std::size_t offset = at;
    const char32_t character = characterAt(text, at);
    if (character == '<' && text.substr(at).starts_with(noMark)) at += noMark.size();
    characters.push_back({character, offset, std::nullopt, std::nullopt});
  }
  return characters;
}

}  // namespace engine
