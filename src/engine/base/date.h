// Dates: a moment, and whether it is read in UTC or in the device's time zone.
#pragma once

#include <chrono>
#include <compare>
#include <cstdint>
#include <functional>
#include <optional>
#include <string>
#include <string_view>

namespace engine {

// Length of time in ticks of 100 ns. Every duration of std::chrono converts to it.
using TimeSpan = std::chrono::duration<std::int64_t, std::ratio<1, 10'000'000>>;
double toSeconds(TimeSpan span);
TimeSpan fromSeconds(double seconds);

enum class Zone { Utc, Local };

// Dates compare as moments, whatever their time zones are. Results are limited to the years 1 to 9999.
class Date {
 public:
  // The earliest date.
  constexpr Date() = default;
  Date(int year, int month, int day, int hour = 0, int minute = 0, int second = 0, Zone zone = Zone::Utc);
  static Date utcNow();
  static Date localNow() { return utcNow().toLocal(); }
  // Ticks since the year 1, as the clock of the zone shows them.
  static Date fromTicks(std::int64_t ticks, Zone zone = Zone::Utc);
  std::int64_t ticks() const;
  // Seconds since 1970 in UTC.
  static Date fromUnix(double seconds);
  double toUnix() const;

  Date toUtc() const { return {moment_, Zone::Utc}; }
  Date toLocal() const { return {moment_, Zone::Local}; }

  // The date and time as the zone's clock and calendar show them.
  struct Parts {
    int year, month, day;
    int weekday;  // Sunday is 0
    int hour, minute, second;
  };
  Parts parts() const;
  Date startOfDay() const;

  Date operator+(TimeSpan span) const;
  Date operator-(TimeSpan span) const { return *this + -span; }
  TimeSpan operator-(Date other) const { return moment_ - other.moment_; }
  bool operator==(const Date& other) const { return moment_ == other.moment_; }
  auto operator<=>(const Date& other) const { return moment_ <=> other.moment_; }

 private:
  constexpr Date(TimeSpan moment, Zone zone) : moment_(moment), zone_(zone) {}

  TimeSpan moment_{0};  // since the year 1, in UTC
  Zone zone_ = Zone::Utc;
};

// Reads "2020-03-01 09:30:00". There may be a "T" in the middle; the seconds, the time or the date (then today) may be
// missing; "Z" or an offset like "+09:00" may follow. A text without either is read in the zone `unmarked`.
std::optional<Date> parseDate(std::string_view text, Zone unmarked = Zone::Local);
// Writes "2020-03-01T09:30:00Z", the form used in records.
std::string toIsoText(Date date);
// Used for fields of records (engine/base/fields.h), which hold dates in UTC.
inline std::string writeText(const Date& date) { return toIsoText(date); }
bool readText(std::string_view text, Date& date);

// Replace the system's clock and time zone until called with nullptr and nullopt: for net/server_clock.h, tests and
// runs in virtual time.
void setWallClock(std::function<Date()> utcNow);
void setLocalOffset(std::optional<TimeSpan> fromUtc);

}  // namespace engine
