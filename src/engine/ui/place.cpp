/*
 * Converts anchors and sides to and from their text forms. Both readers split the text into at
 * most four words and try them as numbers; an anchor that isn't numeric is then read by
 * AnchorWords, which collects one word at a time and settles the open axes at the end. The result
 * is assigned only on success, so a failed read leaves the caller's value as it was.
 */
#include "engine/ui/place.h"

#include <array>
#include <charconv>

#include "engine/base/number.h"

namespace engine {

namespace {

constexpr int mostWords = 4;

// Splits a text at spaces. Returns nothing if there are more than `mostWords`.
std::vector<std::string_view> words(std::string_view text) {
  std::vector<std::string_view> found;
  while (!text.empty()) {
    const std::size_t end = std::min(text.find(' '), text.size());
    if (end > 0) found.push_back(text.substr(0, end));
    // Steps over the space as well, but not past the end after the last word. Repeated spaces
    // yield empty words, which are skipped.
    text.remove_prefix(std::min(end + 1, text.size()));
  }
  if (found.size() > mostWords) found.clear();
  return found;
}

std::vector<float> numbers(std::string_view text) {
  std::vector<float> found;
  for (const std::string_view word : words(text)) {
    const std::optional<float> number = parseFloat(word);
    // One word that isn't a number empties the whole result, which callers take as "not numeric".
    if (!number) return {};
    found.push_back(*number);
  }
  return found;
}

std::string written(std::initializer_list<float> numbers) {
  std::string text;
  for (const float number : numbers) {
    char digits[32];
    text += text.empty() ? "" : " ";
    // Without a precision, `to_chars` writes the shortest digits that read back as the same float,
    // whatever the locale.
    text.append(digits, std::to_chars(digits, digits + sizeof(digits), number).ptr);
  }
  return text;
}

struct Word {
  std::string_view name;
  int axis;
  float share;
};
constexpr std::array<Word, 5> edges{
    {{"left", 0, 0}, {"right", 0, 1}, {"bottom", 1, 0}, {"middle", 1, 0.5f}, {"top", 1, 1}}};

// Parses the words of an anchor. "center" refers to an axis that no other word names, the horizontal one first.
class AnchorWords {
 public:
  bool take(std::string_view word) {
    // The axis of a "center" is open until all words are known, so they are only counted here. A
    // third one fails.
    if (word == "center") return ++centers_ <= 2;
    if (word == "stretch") return !std::exchange(stretch_, true);
    const auto edge = std::find_if(edges.begin(), edges.end(), [word](const Word& e) { return e.name == word; });
    return edge != edges.end() && name(edge->axis, edge->share);
  }
  bool finish() {
    // Must run before the stretching, which takes the axes left over: "center stretch" becomes x =
    // 0.5 and y from 0 to 1. In "top left center" no axis is free, so a center remains and reading
    // fails.
    for (int axis = 0; axis < 2 && centers_ > 0; ++axis)
      if (!named_[axis]) name(axis, 0.5f), --centers_;
    for (int axis = 0; axis < 2; ++axis)
      if (stretch_ && !named_[axis]) anchor_.low[axis] = 0, anchor_.high[axis] = 1;
    return centers_ == 0;
  }
  const Anchor& anchor() const { return anchor_; }

 private:
  bool name(int axis, float share) {
    anchor_.low[axis] = anchor_.high[axis] = share;
    // False if the axis already had a name, which rejects "left right".
    return !std::exchange(named_[axis], true);
  }

  Anchor anchor_;
  std::array<bool, 2> named_{};
  bool stretch_ = false;
  int centers_ = 0;
};

}  // namespace

bool readText(std::string_view text, Anchor& anchor) {
  if (const std::vector<float> n = numbers(text); n.size() == 2 || n.size() == 4) {
    // Two numbers serve as both corners, since n.size() - 2 is then 0: "0.5 1" gives low = high =
    // (0.5, 1).
    anchor = {{n[0], n[1]}, {n[n.size() - 2], n[n.size() - 1]}};
    return true;
  }
  AnchorWords reading;
  const std::vector<std::string_view> all = words(text);
  if (all.empty()) return false;
  for (const std::string_view word : all)
    if (!reading.take(word)) return false;
  if (!reading.finish()) return false;
  anchor = reading.anchor();
  return true;
}

std::string writeText(const Anchor& anchor) {
  // A point needs only two numbers, which readText turns back into equal corners.
  if (!anchor.stretches()) return written({anchor.low.x, anchor.low.y});
  return written({anchor.low.x, anchor.low.y, anchor.high.x, anchor.high.y});
}

bool readText(std::string_view text, Sides& sides) {
  const std::vector<float> n = numbers(text);
  if (n.empty() || n.size() == 3) return false;
  const std::size_t last = n.size() - 1;
  // For "8 16", `last` is 1, so right and left get 16 while top and bottom get 8. For a single
  // number every index is 0.
  sides = {n[0], n[std::min<std::size_t>(1, last)], n[n.size() == 4 ? 2 : 0], n[last]};
  return true;
}

std::string writeText(const Sides& sides) { return written({sides.top, sides.right, sides.bottom, sides.left}); }

}  // namespace engine
