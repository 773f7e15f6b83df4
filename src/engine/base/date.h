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

// In ticks of 100 ns. Takes every duration of std::chrono.
using TimeSpan = std::chrono::duration<std::int64_t, std::ratio<1, 10'000'000>>;
double toSeconds(TimeSpan span);
TimeSpan fromSeconds(double seconds);

enum class Zone { Utc, Local };

// Two dates compare as moments, whatever zone each is read in. Results beyond the years 1 to 9999 stop there.
class Date {
 public:
  // The earliest date.
  constexpr Date() = default;
  Date(int year, int month, int day, int hour = 0, int minute = 0, int second = 0, Zone zone = Zone::Utc);
  static Date utcNow();
  static Date localNow() { return utcNow().toLocal(); }
  // Since the year 1, as the clock of the zone shows it.
  static Date fromTicks(std::int64_t ticks, Zone zone = Zone::Utc);
  std::int64_t ticks() const;
  // Since 1970.
  static Date fromUnix(double seconds);
  double toUnix() const;

  Date toUtc() const { return {moment_, Zone::Utc}; }
  Date toLocal() const { return {moment_, Zone::Local}; }

  // As the clock and calendar of the zone show it.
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

// Reads "2020-03-01 09:30:00", also with a "T" between, with the date or the time alone (then today), without seconds,
// and with "Z" or an offset like "+09:00" at the end; a text without either is read in the zone `unmarked`.
std::optional<Date> parseDate(std::string_view text, Zone unmarked = Zone::Local);
// "2020-03-01T09:30:00Z", as records hold it.
std::string toIsoText(Date date);
// As fields of records: what they say is in UTC.
inline std::string writeText(const Date& date) { return toIsoText(date); }
bool readText(std::string_view text, Date& date);

// Where "now" and the time zone come from. Tests and runs on virtual time put in their own; nothing gives the
// machine's back.
void setWallClock(std::function<Date()> utcNow);
void setLocalOffset(std::optional<TimeSpan> fromUtc);

}  // namespace engine
