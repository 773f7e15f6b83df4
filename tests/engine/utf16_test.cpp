/*
 * Checks conversion between UTF-8 and UTF-16, where lengths and positions count 16-bit units
 * rather than characters and malformed input turns into U+FFFD instead of failing.
 */
#include "engine/base/utf16.h"

#include <gtest/gtest.h>

using namespace engine;

TEST(Utf16, RoundTrip) {
  for (const std::string text : {"", "abc", "ñandú", "잉크", "墨水", "a😀z"}) {
    EXPECT_EQ(toUtf8(toUtf16(text)), text);
    EXPECT_EQ(fromUtf16Bytes(toUtf16Bytes(text)), text);
    EXPECT_EQ(utf16Length(text), toUtf16(text).size());
  }
  EXPECT_EQ(toUtf16("a😀z"), u"a😀z");
  // The length is explicit because the text contains zero bytes. The low byte of each unit comes
  // first.
  EXPECT_EQ(toUtf16Bytes("aé"), std::string("a\0\xE9\0", 4));
}

TEST(Utf16, SubstringCountsUnits) {
  EXPECT_EQ(utf16Substring("잉크 방울", 1, 2), "크 ");
  EXPECT_EQ(utf16Substring("abc", 1), "bc");
  EXPECT_EQ(utf16Substring("abc", 5, 2), "");
  EXPECT_EQ(utf16Substring("a😀", 0, 2), "a\uFFFD");  // half a character
}

TEST(Utf16, InvalidBytesAreReplaced) {
  // An unfinished sequence such as E2 82 gives one replacement for both bytes, but F8 88 gives
  // two.
  const std::pair<std::string, const char16_t*> cases[] = {
      {"a\xFFz", u"a\uFFFDz"},         {"a\xE2\x82", u"a\uFFFD"},
      {"\xE2\x82z", u"\uFFFDz"},       {"\x80", u"\uFFFD"},
      {"\xC0\xAF", u"\uFFFD"},         {"\xED\xA0\x80", u"\uFFFD"},
      {"\xF4\x90\x80\x80", u"\uFFFD"}, {"\xF8\x88", u"\uFFFD\uFFFD"},
  };
  for (const auto& [text, units] : cases) EXPECT_EQ(toUtf16(text), units);
  // The bytes form the units 0061 and DC00, an unpaired surrogate, and leave half a unit, 41.
  EXPECT_EQ(fromUtf16Bytes(std::string("a\0\x00\xDC\x41", 5)), "a\uFFFD\uFFFD");
}
