/*
 * Checks how numbers and dates turn into text by a form string, and how strict the way back is.
 * format() fills numbered placeholders, in which the part after a colon is the form, and toText()
 * writes a single value. The number parsers return nothing for a text they can't take as a whole.
 */
#include "engine/base/format.h"

#include <gtest/gtest.h>

#include <limits>

#include "engine/base/number.h"

using namespace engine;

TEST(Format, FillsPlaceholders) {
  EXPECT_EQ(format("{0} VS {1} {2}%", std::string("League"), "Redact", 40), "League VS Redact 40%");
  EXPECT_EQ(format("{1:D2}:{0:00} {1}", 5, 7), "07:05 7");
  // Doubled braces stand for single ones, so the first three make a literal brace and open a
  // placeholder.
  EXPECT_EQ(format("{{{0}}} {1}", true, Date(2026, 12, 18)), "{True} 2026-12-18 00:00:00");
  EXPECT_EQ(format("no place"), "no place");
  // Besides broken syntax, an index without an argument and a far too large width or index are
  // refused.
  for (const char* wrong :
       {"{1}", "{", "}", "{0", "{}", "{x}", "{-1}", "{0,5}", "{0:?}", "{0:N}", "{0:D2000000000}", "{99999999999}"}) {
    EXPECT_THROW(format(wrong, 1), FormatError) << wrong;
    EXPECT_EQ(tryFormat(wrong, 1), std::nullopt) << wrong;
  }
}

TEST(Format, Numbers) {
  // As a float, 1.005 is slightly smaller than written but gives 1.01, so rounding can't work on
  // the exact binary value. Halves go away from zero (0.0625 to 0.063), and a result of zero loses
  // its minus.
  const struct {
    FormatArgument value;
    const char *form, *text;
  } cases[] = {
      {1234567, "n0", "1,234,567"},
      {-1234, "N0", "-1,234"},
      {0, "n0", "0"},
      {999.5f, "N0", "1,000"},
      {1234.5f, "N2", "1,234.50"},
      {123456, "#,##0", "123,456"},
      {0, "#,##0", "0"},
      {1234, "#,###", "1,234"},
      {0, "#,###", ""},
      {4.99f, "###,0.##", "4.99"},
      {5500.f, "###,0.##", "5,500"},
      {3.5f, "###,0.##", "3.5"},
      {1.005f, "0.##", "1.01"},
      {2.0f, "0.##", "2"},
      {-0.001f, "0.##", "0"},
      {0.0625, "0.###", "0.063"},
      {64.999996f, "0.", "65"},
      {0.4f, "0.", "0"},
      {12.5f, "0.00", "12.50"},
      {0.875f, "0%", "88%"},
      {1.f, "#0%", "100%"},
      {0.004f, "#0%", "0%"},
      {5, "00", "05"},
      {123, "D2", "123"},
      {0x6B9DF6F, "X", "6B9DF6F"},
      {std::numeric_limits<std::int64_t>::min(), "", "-9223372036854775808"},
  };
  for (const auto& [value, form, text] : cases) EXPECT_EQ(toText(value, form), text) << form;
}

TEST(Format, RealNumbersWithoutAForm) {
  // A float shows up to seven digits, so 12345678 becomes 12345680, while a double shows more.
  // Large and small values are written without an exponent.
  const std::pair<FormatArgument, const char*> cases[] = {
      {15230.f, "15230"},     {1.2f, "1.2"},
      {0.1f + 0.2f, "0.3"},   {1.1f * 3, "3.3"},
      {-0.5f, "-0.5"},        {-0.f, "0"},
      {1e-5f, "0.00001"},     {12345678.f, "12345680"},
      {2.f / 3, "0.6666667"}, {9.9999999, "9.9999999"},
      {0.1 + 0.2, "0.3"},     {1e15, "1000000000000000"},
      {std::nanf(""), "NaN"},
  };
  for (const auto& [value, text] : cases) EXPECT_EQ(toText(value), text);
}

TEST(Format, Dates) {
  const Date noon(2026, 3, 1, 12, 5, 9);
  const std::pair<const char*, const char*> cases[] = {
      {"yyyy.MM.dd", "2026.03.01"},
      {"yyMMdd", "260301"},
      {"yyMM", "2603"},
      {"hh:mm", "12:05"},
      {"HH", "12"},
      {"MM-dd", "03-01"},
      {"tt hh:mm", "PM 12:05"},
      {"u", "2026-03-01 12:05:09Z"},
      {"", "2026-03-01 12:05:09"},
  };
  for (const auto& [form, text] : cases) EXPECT_EQ(toText(noon, form), text) << form;
  // On the 12-hour clock, the hour after midnight is 12, and 13:05 becomes 01:05.
  EXPECT_EQ(toText(Date(2026, 3, 1, 0, 5), "tt hh:mm"), "AM 12:05");
  EXPECT_EQ(toText(Date(2026, 3, 1, 13, 5), "hh:mm"), "01:05");
  EXPECT_EQ(parseDate(toText(noon), Zone::Utc), noon);
  EXPECT_THROW(toText(noon, "MMMM"), FormatError);
}

TEST(Format, ParsesNumbersStrictly) {
  EXPECT_EQ(parseInt(" -12\r"), -12);
  EXPECT_EQ(parseInt("+5"), 5);
  EXPECT_EQ(parseLong("9223372036854775807"), std::numeric_limits<std::int64_t>::max());
  // The last text is one more than the largest 32-bit int.
  for (const char* wrong : {"", " ", "-", "+-5", "1 2", "12a", "1.5", "0x10", "1,000", "2147483648"})
    EXPECT_EQ(parseInt(wrong), std::nullopt) << wrong;
  EXPECT_EQ(parseFloat("1.5"), 1.5f);
  EXPECT_EQ(parseFloat("-.5"), -0.5f);
  EXPECT_EQ(parseDouble("5."), 5.0);
  // Special values and exponents are refused, though digits may be missing on one side of the
  // point.
  for (const char* wrong : {"", ".", "1e5", "1,5", "inf", "nan", "1.2.3", "1.5f"})
    EXPECT_EQ(parseFloat(wrong), std::nullopt) << wrong;
}
