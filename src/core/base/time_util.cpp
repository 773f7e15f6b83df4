#include "core/base/time_util.h"

#include "core/tables/written.h"
#include "engine/base/log.h"

using namespace engine;

Date TimeUtil::ConverterServerTimeToDateTimeUTC(std::string_view text) {
  const std::optional<Date> date = parseDate(text, Zone::Utc);
  if (!date) logWarning("no time: " + std::string(text));
  return date.value_or(Date()).toLocal();
}

std::string TimeUtil::localTimeText(std::string_view text) {
  const std::optional<Date> date = parseDate(text, Zone::Utc);
  return date ? dayAndTime(date->toLocal()) : std::string(text);
}

std::string TimeUtil::ConverterUTCToTime(std::string_view text) {
  constexpr std::string_view opening = "<time>", closing = "</time>";
  std::string result;
  while (true) {
    const std::size_t begin = text.find(opening);
    const std::size_t end = begin == text.npos ? text.npos : text.find(closing, begin);
    if (end == text.npos) return result + std::string(text);
    const std::string_view inner = text.substr(begin + opening.size(), end - begin - opening.size());
    const std::size_t next = end + closing.size();
    const std::optional<Date> date = parseDate(inner);
    result += text.substr(0, begin);
    result += date ? dayAndTime(date->toLocal()) : std::string(text.substr(begin, next - begin));
    text.remove_prefix(next);
  }
}
