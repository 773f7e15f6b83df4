#include "core/tables/written.h"

#include "core/tables/lang.h"
#include "core/ui/ui_define.h"

using namespace engine;

namespace {

void append(std::string& text, const std::string& part, const char* mark) {
  if (!text.empty()) text += Lang::MSG(mark);
  text += part;
}

}  // namespace

std::string written(const FormatArgument& number, std::string_view form) {
  return withLocalSeparators(toText(number, form));
}

// The text NUMBER_MARKS consists of the separator of thousands and the decimal separator.
std::string withLocalSeparators(std::string number, std::optional<int> language) {
  constexpr const char* key = "NUMBER_MARKS";
  if (number.find_first_of(",.") == number.npos) return number;
  const std::string marks = language ? Lang::MSG(key, *language) : Lang::MSG(key);
  if (marks.size() != 2) return number;
  for (char& c : number)
    if (c == ',' || c == '.') c = marks[c == '.'];
  return number;
}

std::string dayAndTime(Date date) {
  const Date::Parts d = date.parts();
  return UIDefine::TIME_STRING(d.year, d.month, d.day, d.hour, d.minute);
}
std::string timeSince(std::int64_t seconds) {
  constexpr int minute = 60, hour = 60 * minute, day = 24 * hour;
  if (std::abs(seconds) < hour) return format(Lang::MSG("MinuteBefore"), std::max<std::int64_t>(seconds / minute, 1));
  if (std::abs(seconds) < day) return format(Lang::MSG("HourBefore"), seconds / hour);
  return format(Lang::MSG("DayBefore"), seconds / day);
}

void addName(std::string& names, const std::string& name) { append(names, name, "NAMES_BETWEEN"); }
void addPhrase(std::string& text, const std::string& phrase) { append(text, phrase, "PHRASES_BETWEEN"); }

std::string twoWords(const std::string& first, const std::string& second) {
  return format(Lang::MSG("TWO_WORDS"), first, second);
}
std::string titleWithPart(const std::string& title, const std::string& part) {
  return format(Lang::MSG("TITLE_WITH_PART"), title, part);
}
