#include "engine/draw/text_layout.h"

#include "engine/draw/font.h"

#include <gtest/gtest.h>

#include <set>

using namespace engine;

namespace {

// Returns the rows of a laid-out text.
std::vector<std::string> rowsOf(std::string_view text, float width, const TextStyle& style = {}) {
  std::vector<std::string> rows;
  float y = -1e9f;
  const TextLayout layout = layOut(text, style, {width, 500});
  for (std::size_t i = 0; i < layout.characters.size(); ++i) {
    const PlacedCharacter& c = layout.characters[i];
    if (c.position.y != y) rows.emplace_back();
    y = c.position.y;
    const std::size_t end = i + 1 < layout.characters.size() ? layout.characters[i + 1].offset : text.size();
    rows.back() += text.substr(c.offset, end - c.offset);
  }
  return rows;
}

using Rows = std::vector<std::string>;

}  // namespace

TEST(TextLayout, FontCoversAllLanguages) {
  for (const char32_t c : std::u32string_view(U"aZ가힣ñÁ¿¡页书雄、。€·×"))
    EXPECT_TRUE(characterAdvance(c, 20)) << std::uint32_t(c);
  EXPECT_FALSE(characterAdvance(0x1F600, 20));
  std::set<float> widths;
  for (char32_t digit = '0'; digit <= '9'; ++digit) widths.insert(*characterAdvance(digit, 20, true));
  EXPECT_EQ(widths.size(), 1u);
}

TEST(TextLayout, BreaksRowsBetweenWordsAndSyllables) {
  const float three = *characterAdvance(U'页', 20) * 3;
  EXPECT_EQ(rowsOf("one two three", preferredSize("one two", {}).x), (Rows{"one two ", "three"}));
  EXPECT_EQ(rowsOf("天地人火水", three), (Rows{"天地人", "火水"}));
  EXPECT_EQ(rowsOf("天地人, 火", three), (Rows{"天地", "人, 火"})) << "no row begins with a comma";
  const float quoted = preferredSize("\"天地人火。", {}).x;
  EXPECT_EQ(rowsOf("\"天地人火。\"", quoted), (Rows{"\"天地", "人火。\""}))
      << "nor with the mark that ends a quotation";
  EXPECT_EQ(rowsOf("天地“人”火", three), (Rows{"天地", "“人”火"})) << "nor does one end with the mark that begins it";
  EXPECT_EQ(rowsOf("天地人火。", three), (Rows{"天地", "人火。"})) << "no ideograph stands alone at the end";
  EXPECT_EQ(rowsOf("가나 다라", three), (Rows{"가나 ", "다라"})) << "Korean words stay whole";
  EXPECT_EQ(rowsOf("가 나 다.", three), (Rows{"가 ", "나 다."})) << "nor does a syllable";
  const float seven = *characterAdvance(U'가', 20) * 7;
  EXPECT_EQ(rowsOf("가나다 라 마바 사아자.", seven), (Rows{"가나다 라 ", "마바 사아자."})) << "nor a short word";
  EXPECT_EQ(rowsOf("가나다 라 마바 사아자차.", seven), (Rows{"가나다 라 마바 ", "사아자차."})) << "but a long one may";
  const float six = seven * 6 / 7;
  EXPECT_EQ(rowsOf("가나다 싸울 수 없어요.", seven), (Rows{"가나다 ", "싸울 수 없어요."}))
      << "nor does a row begin with 수";
  EXPECT_EQ(rowsOf("가나다 싸울 수 없어요.", six), (Rows{"가나다 ", "싸울 수 ", "없어요."}));
  EXPECT_EQ(rowsOf("가나다 마바 님을 사아자.", six), (Rows{"가나다 ", "마바 님을 ", "사아자."})) << "nor with 님";
  EXPECT_EQ(rowsOf("mm -10", preferredSize("mm -1", {}).x), (Rows{"mm ", "-10"})) << "a minus stays with its number";
  EXPECT_EQ(rowsOf("a\n\nb", 500).size(), 2u);
  EXPECT_EQ(preferredSize("a\n\nb", {}).y, 3 * 20 * lineHeight);
  EXPECT_EQ(rowsOf("mmmmmm", preferredSize("mmm", {}).x), (Rows{"mmm", "mmm"})) << "a long word breaks anywhere";
  EXPECT_EQ(rowsOf("one two", 10, {.wrap = false}).size(), 1u);
  EXPECT_EQ(longestWord("in <color=red>one</color> go", {}), preferredSize("one", {}).x);
  EXPECT_EQ(rowsOf("a mmmmmm", preferredSize("mmm", {}).x, {.leastSize = 5}).back(), "mmmmmm") << "shrinks instead";
  EXPECT_LE(preferredSize("mmmmmm", {.leastSize = 5}, preferredSize("mmm", {}).x).y, 20 * lineHeight);
}

TEST(TextLayout, PreferredSizeHoldsExactlyTheText) {
  for (const char* text :
       {"Chapter 1 · The Torn Page", "잉크의 홍수", "<size=30>412</size> hits", "撕破的书页 — 第一章"}) {
    const Vec2 size = preferredSize(text, {.size = 17, .bold = true});
    const TextLayout layout = layOut(text, {.size = 17, .bold = true}, size);
    EXPECT_EQ(layout.bounds.height, size.y) << text;
    EXPECT_EQ(preferredSize(text, {.size = 17, .bold = true}, size.x), size) << text;
  }
}

TEST(TextLayout, NestedAndInvalidMarks) {
  struct Case {
    const char* text;
    const char* colors;  // of each character: r, g, or - for the text's own
  };
  for (const Case& c : {
           Case{"a<color=#FF0000>b<color=lime>c</color>d</color>e", "-rgr-"},
           Case{"<color='red'>a</color><color=\"#00FF00FF\">b</color>", "rg"},
           Case{"<COLOR=RED>a", "r"},
           Case{"a</color></size>b</color>", "--"},
           Case{"<color=nonsense>a</color>b", "--"},
           Case{"<color=red>a<size=</size>b", "rrrrrrrr"},
           Case{"<3 <b> a>", "---------"},
           Case{"<color=red", "----------"},
       }) {
    std::string colors;
    for (const PlacedCharacter& character : layOut(c.text, {}, {500, 50}).characters)
      colors += !character.color ? '-' : character.color->r == 1 ? 'r' : 'g';
    EXPECT_EQ(colors, c.colors) << c.text;
  }
  const auto sizes = layOut("a<size=30>b<size=x>c</size></size>d", {.size = 20}, {500, 50}).characters;
  EXPECT_EQ(sizes[1].size, 30);
  EXPECT_EQ(sizes[2].size, 30);
  EXPECT_EQ(sizes[3].size, 20);
  EXPECT_EQ(layOut("<size=30>", {.marked = false}, {500, 50}).characters.size(), 9u);
  EXPECT_EQ(layOut("\xFF\xC3", {}, {500, 50}).characters.size(), 2u) << "broken bytes are shown as such";
}

TEST(TextLayout, NineAlignments) {
  const Vec2 size = preferredSize("ab", {}), box(200, 100);
  for (int place = 0; place < 9; ++place) {
    const Rect bounds = layOut("ab", {.align = TextAlign(place)}, box).bounds;
    EXPECT_FLOAT_EQ(bounds.x, (box.x - size.x) * float(place % 3) / 2) << place;
    EXPECT_FLOAT_EQ(bounds.y, (box.y - size.y) * (1 - float(place / 3) / 2)) << place;
  }
}

TEST(TextLayout, ShrinksUntilItFits) {
  const TextStyle style{.size = 30, .leastSize = 10};
  const Vec2 box(150, 50);
  const TextLayout layout = layOut("The banner-bearer of the torn page", style, box);
  EXPECT_LE(layout.bounds.height, box.y);
  EXPECT_LT(layout.fontSize, 30);
  EXPECT_GT(preferredSize("The banner-bearer of the torn page", {.size = layout.fontSize + 1}, box.x).y, box.y);
  EXPECT_EQ(layOut("ab", style, box).fontSize, 30);
  EXPECT_EQ(layOut("The banner-bearer of the torn page", style, {20, 20}).fontSize, 10);
}

TEST(TextLayout, ExcessLinesEndInEllipsis) {
  const float width = preferredSize("0000000000", {}).x;
  const struct {
    std::string text;
    int most;
    bool wrap;
    std::size_t lines;
    bool isCut;
  } cases[] = {{"0000000000", 1, true, 1, false},         {"00000000000", 1, true, 1, true},
               {"00000000000", 1, false, 1, true},        {"000000 000000", 2, true, 2, false},
               {"0\n0\n0\n0", 2, true, 2, true},          {"\n\n\n", 1, true, 1, true},
               {std::string(900, '0'), 3, true, 3, true}, {"0000000. 0000", 1, false, 1, true}};
  for (const auto& c : cases) {
    SCOPED_TRACE(c.text);
    const TextStyle style{.wrap = c.wrap, .mostLines = c.most};
    const TextLayout layout = layOut(c.text, style, {width, 500});
    EXPECT_EQ(layout.lines.size(), c.lines);
    EXPECT_EQ(layout.characters.back().character == U'…', c.isCut);
    if (c.isCut && layout.characters.size() > 1)
      EXPECT_EQ(layout.characters.rbegin()[1].character, U'0') << "no space or full stop";
    EXPECT_LE(layout.bounds.width, width + 0.1f);
    EXPECT_EQ(preferredSize(c.text, style, width).y, layout.bounds.height);
  }
}
