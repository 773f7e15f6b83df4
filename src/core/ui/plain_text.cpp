#include "core/ui/plain_text.h"

#include <algorithm>

#include "engine/draw/font.h"
#include "engine/draw/rich_text.h"

namespace {

bool isBlank(std::string_view text) {
  return std::ranges::all_of(text, [](char letter) { return static_cast<unsigned char>(letter) <= ' '; });
}

}  // namespace

std::string plainText(std::string_view written, int lines) {
  const std::string shown = engine::drawable(written);
  if (isBlank(shown) && !isBlank(written)) return "…";
  std::string text;
  for (const char letter : shown) {
    const bool isControl = static_cast<unsigned char>(letter) < ' ';
    text += isControl && (letter != '\n' || --lines < 1) ? ' ' : letter;
    if (letter == '<') text += engine::noMark;
  }
  return text;
}
