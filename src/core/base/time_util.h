// Converts times from the server, which are UTC without a time zone in the text.
#pragma once

#include <string>
#include <string_view>

#include "engine/base/date.h"

class TimeUtil {
 public:
  // Converts "2020-03-01 00:00:00" to local time. Returns the earliest date if the text is invalid.
  static engine::Date ConverterServerTimeToDateTimeUTC(std::string_view text);
  // Converts such a time to local time, written in the player's language. Invalid texts stay unchanged.
  static std::string localTimeText(std::string_view text);
  // Replaces every "<time>2020-03-01T00:00:00Z</time>" in a text by its local time in the player's language. Invalid
  // times stay unchanged.
  static std::string ConverterUTCToTime(std::string_view text);
};
