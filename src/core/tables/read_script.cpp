/*
 * Fetches a table's text by file name, adding its checksum to Mathfx::DATA_CRC on request, and
 * extracts numbers from cells that contain other characters; both throw TableError on failure.
 */
#include "core/tables/read_script.h"

#include "core/assets/resources.h"
#include "core/base/mathfx.h"
#include "core/tables/cells.h"
#include "engine/base/format.h"
#include "engine/base/number.h"
#include "engine/base/utf16.h"
#include "engine/data/pictures.h"

using namespace engine;

namespace {

bool isAscii(std::string_view text) {
  // A byte of 128 or more leaves its top bit set in the union, whatever follows. Empty text counts
  // as ASCII.
  unsigned char bits = 0;
  for (const char c : text) bits |= static_cast<unsigned char>(c);
  return bits < 128;
}

// Checksum of a table, as battles report it. Each 16-bit unit that isn't ASCII counts as "?".
std::uint32_t checksum(std::string_view text) {
  if (isAscii(text)) return Mathfx::Get(text);
  std::string ascii;
  for (const char16_t unit : toUtf16(text)) ascii += unit < 128 ? char(unit) : '?';
  return Mathfx::Get(ascii);
}

}  // namespace

std::string_view ReadScript::readFile(const std::string& fileName, bool IsCheckCRC) {
  const Ref<TextAsset> file = Resources::Load<TextAsset>(fileName);
  if (!file) throw TableError("there is no such file");
  if (IsCheckCRC) Mathfx::DATA_CRC += toText(checksum(file->text), "X");
  return file->text;
}

int ReadScript::parseInt(std::string_view cell) {
  std::string digits(cell);
  // Signs and points are dropped too: "1,200" gives 1200, and "-5" gives 5.
  std::erase_if(digits, [](char letter) { return letter < '0' || letter > '9'; });
  if (const std::optional<int> number = engine::parseInt(digits)) return *number;
  throw TableError("no number: " + std::string(cell));
}
