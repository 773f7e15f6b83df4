/*
 * Keeps each date as a UTC moment in ticks since the year 1 and converts it to a zone's clock
 * reading only where calendar fields, ticks or the start of a day are needed. Readings become
 * moments again through momentOf. Both directions clamp to the supported years, so later sums of
 * two such values fit in 64 bits. The parser works through a Reader that its helpers advance in
 * turn. The current time and the local offset come from the system unless they are replaced.
 */
#include "engine/base/date.h"

#include <algorithm>
#include <cstdio>
#include <ctime>
#include <memory>
#include <mutex>

namespace engine {

namespace {

using namespace std::chrono;

constexpr sys_days firstDay{year{1} / 1 / 1};
// One tick before the year 10000. This is about a third of the largest 64-bit value, which leaves
// room to add or subtract two moments.
constexpr TimeSpan latest = sys_days{year{10000} / 1 / 1} - firstDay - TimeSpan(1);
constexpr TimeSpan unixStart = sys_days{} - firstDay;

using WallClock = std::shared_ptr<const std::function<Date()>>;
WallClock wallClock;         // nullptr: the system's clock
std::mutex wallClockAccess;  // because the built-in server reads the time on its own thread
std::optional<TimeSpan> fixedOffset;

TimeSpan localOffset(TimeSpan moment) {
  if (fixedOffset) return *fixedOffset;
  const std::time_t time = duration_cast<seconds>(moment - unixStart).count();
  std::tm local{};
  // tm_gmtoff is in seconds east of UTC, daylight saving included. If the system can't convert the
  // moment, local time equals UTC.
  return localtime_r(&time, &local) ? seconds(local.tm_gmtoff) : seconds(0);
}

TimeSpan withinYears(TimeSpan moment) { return std::clamp(moment, TimeSpan(0), latest); }

// Converts a moment in UTC to what the zone's clock shows then, and back. Both count from the year 1.
TimeSpan readingOf(TimeSpan moment, Zone zone) {
  return zone == Zone::Utc ? moment : withinYears(moment + localOffset(moment));
}
TimeSpan momentOf(TimeSpan reading, Zone zone) {
  if (zone == Zone::Utc) return withinYears(reading);
  // The offset depends on the moment, which isn't known yet. The second estimate is right except while clocks change.
  const TimeSpan nearby = reading - localOffset(reading);
  return withinYears(reading - localOffset(nearby));
}

// Parses a text from left to right.
struct Reader {
  std::string_view rest;

  bool take(char wanted) {
    if (!rest.starts_with(wanted)) return false;
    rest.remove_prefix(1);
    return true;
  }

  // Returns a number of up to `digits` digits, or -1 if there is none.
  int number(std::size_t digits) {
    // Stays -1 until the first digit, so that a missing number differs from 0. Callers refuse it
    // with their range checks.
    int value = -1;
    for (; digits > 0 && !rest.empty() && rest[0] >= '0' && rest[0] <= '9'; --digits, rest.remove_prefix(1))
      value = std::max(value, 0) * 10 + (rest[0] - '0');
    return value;
  }
};

std::optional<TimeSpan> takeDay(Reader& reader) {
  const int y = reader.number(4);
  if (!reader.take('-')) return std::nullopt;
  const int m = reader.number(2);
  if (!reader.take('-')) return std::nullopt;
  const int d = reader.number(2);
  const year_month_day date{year(y), month(unsigned(m)), day(unsigned(d))};
  // The date may have been built from a -1, so the numbers are checked too. ok() refuses days that
  // the month lacks, such as 30 February.
  if (y < 1 || m < 1 || d < 1 || !date.ok()) return std::nullopt;
  return sys_days(date) - firstDay;
}

std::optional<TimeSpan> takeTime(Reader& reader) {
  const int hour = reader.number(2);
  if (!reader.take(':')) return std::nullopt;
  const int minute = reader.number(2);
  // Seconds may be missing, but not after a colon: "09:30" is read as 09:30:00, while "09:30:"
  // gives -1 and is refused.
  const int second = reader.take(':') ? reader.number(2) : 0;
  if (hour < 0 || hour > 23 || minute < 0 || minute > 59 || second < 0 || second > 59) return std::nullopt;
  if (reader.take('.'))
    while (reader.number(1) >= 0) continue;  // fractions of a second are ignored
  return hours(hour) + minutes(minute) + seconds(second);
}

// Reads the offset from UTC at the end of a text: "Z", "+09:00", "-0330".
std::optional<TimeSpan> takeOffset(Reader& reader) {
  if (reader.take('Z')) return TimeSpan(0);
  const int sign = reader.take('+') ? 1 : reader.take('-') ? -1 : 0;
  const int hour = reader.number(2);
  reader.take(':');
  const int minute = reader.number(2);
  if (sign == 0 || hour < 0 || hour > 14 || minute < 0 || minute > 59) return std::nullopt;
  // The sign applies to the minutes too: "-0330" is 3 hours and 30 minutes behind UTC, not 2 hours
  // and 30 minutes.
  return sign * (hours(hour) + minutes(minute));
}

}  // namespace

double toSeconds(TimeSpan span) { return duration<double>(span).count(); }

TimeSpan fromSeconds(double seconds) {
  const double limit = toSeconds(latest);
  if (!(seconds > -limit)) return -latest;  // also true for NaN
  return seconds < limit ? round<TimeSpan>(duration<double>(seconds)) : latest;
}

Date::Date(int year, int month, int day, int hour, int minute, int second, Zone zone) : zone_(zone) {
  // A day beyond the end of its month runs on into the next: 30 February 2020 becomes 1 March. The
  // month must be from 1 to 12. The full name is needed because the parameter hides the type.
  const sys_days date(std::chrono::year(year) / month / day);
  moment_ = momentOf(date - firstDay + hours(hour) + minutes(minute) + seconds(second), zone);
}

Date Date::utcNow() {
  // Only the pointer is copied under the lock. The clock is called after its release, so it may
  // take its time or even call setWallClock, and the copy keeps it alive if it is replaced
  // meanwhile.
  const WallClock clock = [] {
    const std::lock_guard lock(wallClockAccess);
    return wallClock;
  }();
  if (clock) return (*clock)().toUtc();
  return {duration_cast<TimeSpan>(system_clock::now().time_since_epoch()) + unixStart, Zone::Utc};
}

// Clamped before the conversion too, because subtracting an offset from an extreme number of ticks
// could overflow.
Date Date::fromTicks(std::int64_t ticks, Zone zone) { return {momentOf(withinYears(TimeSpan(ticks)), zone), zone}; }
std::int64_t Date::ticks() const { return readingOf(moment_, zone_).count(); }

Date Date::fromUnix(double seconds) { return Date(unixStart, Zone::Utc) + fromSeconds(seconds); }
double Date::toUnix() const { return toSeconds(moment_ - unixStart); }

Date::Parts Date::parts() const {
  const auto reading = firstDay + readingOf(moment_, zone_);
  // Rounds down, not towards zero: days count from 1970 here, so 23:59 on 31 December 1969 is
  // negative and would otherwise fall on 1 January.
  const sys_days today = floor<days>(reading);
  const year_month_day date(today);
  const hh_mm_ss time(floor<seconds>(reading - today));
  return {int(date.year()),           int(unsigned(date.month())),
          int(unsigned(date.day())),  int(weekday(today).c_encoding()),
          int(time.hours().count()),  int(time.minutes().count()),
          int(time.seconds().count())};
}

// Midnight is converted with its own offset, which differs from the one at this moment if clocks
// changed in between.
Date Date::startOfDay() const { return {momentOf(floor<days>(readingOf(moment_, zone_)), zone_), zone_}; }

// Limits the span rather than the sum, so that even the largest span can't overflow.
Date Date::operator+(TimeSpan span) const { return {moment_ + std::clamp(span, -moment_, latest - moment_), zone_}; }

std::optional<Date> parseDate(std::string_view text, Zone unmarked) {
  Reader reader{text};
  const bool hasDay = text.find('-') == 4, hasTime = text.find(':') != text.npos;
  std::optional<TimeSpan> day = hasDay ? takeDay(reader) : TimeSpan(0);
  if (hasDay && hasTime && !reader.take('T') && !reader.take(' ')) return std::nullopt;
  const std::optional<TimeSpan> time = hasTime ? takeTime(reader) : TimeSpan(0);
  if (!day || !time || !(hasDay || hasTime)) return std::nullopt;

  // Whatever follows the date and time must be an offset, and nothing may follow that.
  const bool marked = !reader.rest.empty();
  const std::optional<TimeSpan> offset = marked ? takeOffset(reader) : TimeSpan(0);
  if (!offset || !reader.rest.empty()) return std::nullopt;
  const Zone zone = marked ? Zone::Utc : unmarked;
  if (!hasDay) {
    // "Today" is the day at the text's offset: for "01:00+09:00" read at 20:00 UTC on 1 March, it
    // is already 2 March there.
    const Date now = zone == Zone::Utc ? Date::utcNow() + *offset : Date::localNow();
    day = TimeSpan(now.startOfDay().ticks());
  }
  // A marked text is first read as if it were UTC, then shifted: 09:30+09:00 becomes 00:30 UTC.
  return Date::fromTicks((*day + *time).count(), zone) - *offset;
}

std::string toIsoText(Date date) {
  const Date::Parts p = date.toUtc().parts();
  char text[80];
  std::snprintf(text, sizeof text, "%04d-%02d-%02dT%02d:%02d:%02dZ", p.year, p.month, p.day, p.hour, p.minute,
                p.second);
  return text;
}

bool readText(std::string_view text, Date& date) {
  const std::optional<Date> read = parseDate(text, Zone::Utc);
  // On failure the caller's date stays as it was.
  if (read) date = read->toUtc();
  return read.has_value();
}

void setWallClock(std::function<Date()> utcNow) {
  WallClock clock = utcNow ? std::make_shared<const std::function<Date()>>(std::move(utcNow)) : nullptr;
  const std::lock_guard lock(wallClockAccess);
  // Swapping leaves the old clock in `clock`, which is destroyed after the lock is released, so
  // its destructor can't block on this lock.
  wallClock.swap(clock);
}
void setLocalOffset(std::optional<TimeSpan> fromUtc) { fixedOffset = fromUtc; }

}  // namespace engine
