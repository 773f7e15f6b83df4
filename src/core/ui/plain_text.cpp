#include "core/ui/plain_text.h"

#include "engine/draw/rich_text.h"

std::string plainText(std::string_view written, int lines) {
  std::string text;
  for (const char letter : written) {
    const bool isControl = static_cast<unsigned char>(letter) < ' ';
    text += isControl && (letter != '\n' || --lines < 1) ? ' ' : letter;
    if (letter == '<') text += engine::noMark;
  }
  return text;
}
