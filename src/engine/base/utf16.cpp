#include "engine/base/utf16.h"

#include <algorithm>

namespace engine {

namespace {

constexpr char32_t replacement = 0xFFFD;

bool isHighHalf(char32_t unit) { return unit >= 0xD800 && unit < 0xDC00; }
bool isLowHalf(char32_t unit) { return unit >= 0xDC00 && unit < 0xE000; }

void append(std::string& text, char32_t c) {
  const auto following = [&](int shift) { text += char(0x80 | (c >> shift & 0x3F)); };
  if (c < 0x80) {
    text += char(c);
  } else if (c < 0x800) {
    text += char(0xC0 | c >> 6);
    following(0);
  } else if (c < 0x10000) {
    text += char(0xE0 | c >> 12);
    following(6);
    following(0);
  } else {
    text += char(0xF0 | c >> 18);
    following(12);
    following(6);
    following(0);
  }
}

}  // namespace

char32_t takeCharacter(std::string_view& text) {
  const auto first = static_cast<unsigned char>(text[0]);
  text.remove_prefix(1);
  if (first < 0x80) return first;

  const int following = first >= 0xF0 ? 3 : first >= 0xE0 ? 2 : 1;
  if (first < 0xC0 || first >= 0xF8) return replacement;
  char32_t c = first & (0x3F >> following);
  for (int i = 0; i < following; ++i) {
    if (text.empty() || (text[0] & 0xC0) != 0x80) return replacement;
    c = c << 6 | (text[0] & 0x3F);
    text.remove_prefix(1);
  }
  constexpr char32_t least[] = {0, 0x80, 0x800, 0x10000};  // overlong encodings are invalid, too
  return c < least[following] || c > 0x10FFFF || isHighHalf(c) || isLowHalf(c) ? replacement : c;
}

std::u16string toUtf16(std::string_view text) {
  std::u16string units;
  units.reserve(text.size());
  while (!text.empty()) {
    const char32_t c = takeCharacter(text);
    if (c < 0x10000) {
      units += char16_t(c);
    } else {
      units += char16_t(0xD7C0 + (c >> 10));
      units += char16_t(0xDC00 + (c & 0x3FF));
    }
  }
  return units;
}

std::string toUtf8(std::u16string_view units) {
  std::string text;
  text.reserve(units.size());
  for (std::size_t i = 0; i < units.size(); ++i) {
    char32_t c = units[i];
    if (isHighHalf(c) && i + 1 < units.size() && isLowHalf(units[i + 1]))
      c = 0x10000 + ((c & 0x3FF) << 10 | (units[++i] & 0x3FF));
    else if (isHighHalf(c) || isLowHalf(c))
      c = replacement;
    append(text, c);
  }
  return text;
}

std::size_t utf16Length(std::string_view text) {
  std::size_t length = 0;
  while (!text.empty()) length += takeCharacter(text) < 0x10000 ? 1 : 2;
  return length;
}

std::string utf16Substring(std::string_view text, std::size_t start, std::size_t count) {
  const std::u16string units = toUtf16(text);
  return toUtf8(std::u16string_view(units).substr(std::min(start, units.size()), count));
}

std::string toUtf16Bytes(std::string_view text) {
  std::string bytes;
  for (const char16_t unit : toUtf16(text)) {
    bytes += char(unit & 0xFF);
    bytes += char(unit >> 8);
  }
  return bytes;
}

std::string fromUtf16Bytes(std::string_view bytes) {
  std::u16string units;
  for (std::size_t i = 0; i + 1 < bytes.size(); i += 2)
    units += char16_t(static_cast<unsigned char>(bytes[i]) | static_cast<unsigned char>(bytes[i + 1]) << 8);
  if (bytes.size() % 2 != 0) units += char16_t(replacement);
  return toUtf8(units);
}

}  // namespace engine
