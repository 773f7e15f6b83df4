#include "data/player/ability_text.h"

#include <charconv>
#include <iterator>

#include "core/tables/written.h"

std::string abilityNumber(float value) {
  char text[16];
  return withLocalSeparators({text, std::to_chars(text, std::end(text), value, std::chars_format::general, 6).ptr});
}
