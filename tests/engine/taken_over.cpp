// In the opener's place (CMakeLists.txt): the library that opens pictures has an error, and a file that uses it has the
// process do what the file says, within all that the opener may still do.
#include <unistd.h>

#include <algorithm>

#include "engine/draw/picture_file.h"
#include "engine/opener/request.h"

void engine::readPicture(std::string_view file, int width, int height,
                         const std::function<std::uint32_t*(int, int)>& roomFor) {
  constexpr std::uint32_t green = 0xFF00FF00, red = 0xFFFF0000;
  static std::uint32_t color = green;
  const auto says = [file](std::string_view word) { return file.find(word) != file.npos; };
  char byte = 0;
  while (says("sleep")) (void)!read(opener::itsLife, &byte, 1);
  while (says("work")) asm volatile("");
  if (says("crash")) __builtin_trap();
  if (says("lie")) {
    roomFor(13'000'000, 2);
    return;
  }
  const bool spoils = says("spoil");  // the picture takes the place of the file
  std::fill_n(roomFor(width, height), width * height, color);
  if (spoils) color = red;
}
