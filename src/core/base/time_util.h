// Times as the server writes them: UTC, without saying so.
#pragma once

#include <string>
#include <string_view>

#include "engine/base/date.h"

class TimeUtil {
 public:
  // "2020-03-01 00:00:00", to be shown in the device's time zone. A text that is no time gives the earliest date.
  static engine::Date ConverterServerTimeToDateTimeUTC(std::string_view text);
  // The same as the player reads it. What is no time stays as it is.
  static std::string toldTime(std::string_view text);
  // Writes every "<time>2020-03-01T00:00:00Z</time>" of a text in the device's time zone and the player's language.
  // What is no time stays as it is.
  static std::string ConverterUTCToTime(std::string_view text);
};
