#include "engine/draw/text_layout.h"

#include "engine/draw/font.h"
#include "engine/draw/line_starts.h"
#include "engine/draw/rich_text.h"

namespace engine {

namespace {

// A text given exactly the width it asked for must not break because of a rounded sum.
constexpr float tolerance = 0.05f;
constexpr int shortWord = 3;  // syllables

struct Row {
  std::size_t first, last;  // indices of its characters; `last` is behind them
  float width = 0;          // without spaces at the end
  float size = 0;           // of the largest character
};

bool isSpace(char32_t c) { return c == ' ' || c == '\t' || c == 0x3000; }

bool takesNoRoom(char32_t c) {
  return c < ' ' ? c != '\t' : (c >= 0x200B && c <= 0x200F) || (c >= 0xFE00 && c <= 0xFE0F) || c == 0xFEFF;
}

// Scripts whose lines may break between any two characters. Korean isn't one: it has spaces, and reads better whole.
bool breaksAnywhere(char32_t c) {
  return (c >= 0x2E80 && c < 0x3130) || (c >= 0x3190 && c < 0xA960) || (c >= 0xF900 && c < 0xFB00) ||
         (c >= 0xFF00 && c < 0xFFA0) || (c >= 0x20000 && c < 0x40000);
}

bool isSyllable(char32_t c) { return c >= 0xAC00 && c < 0xD7A4; }
bool endsInL(char32_t c) { return isSyllable(c) && (c - 0xAC00) % 28 == 8; }

bool mayBreakBetween(char32_t before, char32_t after) {
  // Straight quotation marks open as well as close, so they stay with what stands on either side.
  constexpr std::u32string_view neverFirst = U"、。，．！？：；）〕］｝〉》」』】…⋯,.!?:;)]}%”’\"'";
  constexpr std::u32string_view neverLast = U"（〔［｛〈《「『【([{“‘\"'";
  if (before == '-' && after >= '0' && after <= '9') return false;  // a minus stays with its number
  if (isSpace(before) || before == '-') return !isSpace(after);
  if (neverFirst.find(after) != neverFirst.npos || neverLast.find(before) != neverLast.npos) return false;
  return breaksAnywhere(before) || breaksAnywhere(after);
}

class Layouter {
 public:
  Layouter(std::string_view text, const TextStyle& textStyle, Vec2 textBox)
      : style_(textStyle),
        box_(textBox),
        bytes_(text.size()),
        characters_(style_.marked ? parseRichText(text) : parsePlainText(text)) {}

  TextLayout run() {
    breakRows(ownSize_);
    if (style_.leastSize > 0) shrink();
    cutShort();
    return place();
  }

  Vec2 preferred() {
    breakRows(ownSize_);
    if (cutsWord_ && style_.leastSize > 0) shrink();
    cutShort();
    return measure();
  }

  std::vector<std::size_t> starts() {
    breakRows(ownSize_);
    std::vector<std::size_t> offsets;
    for (const Row& row : rows_) offsets.push_back(offsetOf(row));
    return offsets;
  }

  float longestWord() {
    fontSize_ = ownSize_;
    float longest = 0, x = 0;
    for (std::size_t i = 0; i < characters_.size(); ++i) {
      const char32_t c = characters_[i].character;
      if (i > 0 && (c == '\n' || mayBreakBetween(characters_[i - 1].character, c))) x = 0;
      x += advanceOf(characters_[i]);
      if (!isSpace(c)) longest = std::max(longest, x);
    }
    return longest;
  }

 private:
  const TextStyle& style_;
  const Vec2 box_;
  const std::size_t bytes_;
  const float ownSize_ = std::max(style_.size, 1.f);
  std::vector<RichCharacter> characters_;
  float fontSize_ = 0;
  std::vector<Row> rows_;
  bool cutsWord_ = false;  // whether a word is longer than its row

  std::size_t offsetOf(const Row& row) const {
    return row.first < characters_.size() ? characters_[row.first].offset : bytes_;
  }

  // Sizes set by marks shrink with the text.
  float sizeOf(const RichCharacter& c) const { return c.size ? *c.size * fontSize_ / ownSize_ : fontSize_; }

  float advanceOf(const RichCharacter& c) const {
    if (takesNoRoom(c.character)) return 0;
    const float size = sizeOf(c);
    return characterAdvance(c.character, size, style_.bold).value_or(size);
  }

  void breakRows(float size) {
    fontSize_ = size;
    rows_.clear();
    cutsWord_ = false;
    const float width = style_.wrap ? box_.x + tolerance : std::numeric_limits<float>::infinity();
    std::size_t first = 0, lastBreak = 0;
    float x = 0;
    for (std::size_t i = 0; i < characters_.size(); ++i) {
      const char32_t c = characters_[i].character;
      if (c == '\n') {
        endParagraph(first, i, i + 1);
        first = lastBreak = i + 1;
        x = 0;
        continue;
      }
      if (i > first && mayBreakBefore(i)) lastBreak = i;
      x += advanceOf(characters_[i]);
      if (x <= width || isSpace(c) || i == first) continue;
      // A word longer than the row breaks where the row ends.
      const std::size_t next = lastBreak > first ? lastBreak : i;
      cutsWord_ |= lastBreak <= first;
      addRow(first, next);
      first = lastBreak = next;
      x = 0;
      for (std::size_t k = next; k <= i; ++k) x += advanceOf(characters_[k]);
    }
    endParagraph(first, characters_.size(), characters_.size());
  }

  bool mayBreakBefore(std::size_t i) const {
    return mayBreakBetween(characters_[i - 1].character, characters_[i].character) && !isBound(i);
  }

  // Two Korean words stay in one line with the word before them: the "님" behind a name, and the "수" of "싸울 수
  // 없어요" (cannot fight). As other words begin with "수", too, the characters around it are checked.
  bool isBound(std::size_t i) const {
    constexpr std::u32string_view ends = U" \n가는도밖";
    if (characters_[i].character == U'님') return isSpace(characters_[i - 1].character);
    return characters_[i].character == U'수' && i >= 2 && endsInL(characters_[i - 2].character) &&
           (i + 1 == characters_.size() || ends.find(characters_[i + 1].character) != ends.npos);
  }

  // Avoids a last row of a single ideograph or short Korean word: the ideograph takes the one before it along, because
  // most words have two; the Korean word takes the word before it.
  void endParagraph(std::size_t first, std::size_t end, std::size_t last) {
    if (!rows_.empty() && rows_.back().last == first && first < end && isLone(first, end) &&
        characters_[first - 1].character != '\n') {
      const std::size_t above = rows_.back().first;
      std::size_t next = first - 1;
      while (next > above && !mayBreakBefore(next)) --next;
      if (next > above && (breaksAnywhere(characters_[next].character) || fitsRow(next, end))) {
        rows_.pop_back();
        addRow(above, next);
        first = next;
      }
    }
    addRow(first, last);
  }

  bool fitsRow(std::size_t first, std::size_t end) const {
    float width = 0;
    for (std::size_t i = first; i < end; ++i) width += advanceOf(characters_[i]);
    return width <= box_.x + tolerance;
  }

  bool isLone(std::size_t first, std::size_t end) const {
    int syllables = 0;
    for (std::size_t i = first; i < end; ++i) {
      if (i > first && mayBreakBefore(i)) return false;
      syllables += isSyllable(characters_[i].character);
    }
    return breaksAnywhere(characters_[first].character) || (syllables > 0 && syllables <= shortWord);
  }

  void addRow(std::size_t first, std::size_t last) {
    Row row{first, last};
    float x = 0;
    for (std::size_t i = first; i < last; ++i) {
      x += advanceOf(characters_[i]);
      if (!isSpace(characters_[i].character)) row.width = x;
      row.size = std::max(row.size, sizeOf(characters_[i]));
    }
    if (first == last) row.size = fontSize_;
    rows_.push_back(row);
  }

  Vec2 measure() const {
    Vec2 size(0);
    for (const Row& row : rows_) {
      size.x = std::max(size.x, row.width);
      size.y += row.size * lineHeight * (&row == &rows_.back() ? 1 : style_.lineSpacing);
    }
    return size;
  }

  bool hasTooManyRows() const { return style_.mostLines > 0 && rows_.size() > std::size_t(style_.mostLines); }

  // Shortens a text with too many rows or too long a last one: that row takes as much of its paragraph as leaves space
  // for an ellipsis.
  void cutShort() {
    if (style_.mostLines <= 0) return;
    const std::size_t lastRow = std::min(rows_.size(), std::size_t(style_.mostLines)) - 1;
    if (!hasTooManyRows() && rows_[lastRow].width <= box_.x + tolerance) return;
    const std::size_t first = rows_[lastRow].first;
    if (first == characters_.size()) return;
    RichCharacter ellipsis = characters_[first];
    ellipsis.character = U'…';
    std::size_t last = first;
    for (float x = advanceOf(ellipsis); last < characters_.size() && characters_[last].character != '\n'; ++last)
      if ((x += advanceOf(characters_[last])) > box_.x + tolerance) break;
    // These aren't kept before the ellipsis.
    const auto isNeedless = [](char32_t c) { return isSpace(c) || c == '.' || c == U'。'; };
    while (last > first && isNeedless(characters_[last - 1].character)) --last;
    characters_.resize(last);
    characters_.push_back(ellipsis);
    rows_.resize(lastRow);
    addRow(first, characters_.size());
  }

  bool fits() const {
    const Vec2 size = measure();
    return !cutsWord_ && size.x <= box_.x + tolerance && size.y <= box_.y + tolerance && !hasTooManyRows();
  }

  // Chooses the largest whole font size at which the text fits, or the least allowed one if it fits at none.
  void shrink() {
    if (fits()) return;
    int least = int(std::ceil(style_.leastSize)), most = int(std::ceil(ownSize_)) - 1;
    while (least < most) {
      const int middle = (least + most + 1) / 2;
      breakRows(float(middle));
      if (fits())
        least = middle;
      else
        most = middle - 1;
    }
    breakRows(float(least));
  }

  TextLayout place() const {
    const float shareX = float(int(style_.align) % 3) / 2, shareY = 1 - float(int(style_.align) / 3) / 2;
    const Vec2 size = measure(), corner = (box_ - size) * Vec2(shareX, shareY);
    TextLayout layout;
    layout.bounds = {corner.x, corner.y, size.x, size.y};
    layout.fontSize = fontSize_;
    layout.bold = style_.bold;
    layout.characters.reserve(characters_.size());
    float top = layout.bounds.top();
    for (const Row& row : rows_) {
      layout.end = {(box_.x - row.width) * shareX, top - row.size * baseline};
      const std::size_t first = layout.characters.size();
      for (std::size_t i = row.first; i < row.last; ++i) {
        const RichCharacter& c = characters_[i];
        if (takesNoRoom(c.character)) continue;
        layout.characters.push_back({c.character, c.offset, layout.end, sizeOf(c), c.color});
        layout.end.x += advanceOf(c);
      }
      layout.lines.push_back({offsetOf(row), first, layout.end});
      top -= row.size * lineHeight * style_.lineSpacing;
    }
    return layout;
  }
};

}  // namespace

TextLayout layOut(std::string_view text, const TextStyle& style, Vec2 box) { return Layouter(text, style, box).run(); }

std::vector<std::size_t> lineStarts(std::string_view text, float size, float width) {
  return Layouter(text, {.size = size}, {width, std::numeric_limits<float>::infinity()}).starts();
}

float longestWord(std::string_view text, const TextStyle& style) { return Layouter(text, style, {}).longestWord(); }

Vec2 preferredSize(std::string_view text, const TextStyle& style, float width) {
  return Layouter(text, style, {width, std::numeric_limits<float>::infinity()}).preferred();
}

}  // namespace engine
