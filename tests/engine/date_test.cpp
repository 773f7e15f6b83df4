/*
 * Checks how dates convert between UTC, local time, ticks, Unix time and text. The fixture
 * replaces two settings that outlive a single test, the local offset and the wall clock, so local
 * time is nine hours ahead and now is 20:15 UTC on 18 December 2026. Many expected values rest on
 * these two, and both are taken back after each test.
 */
#include "engine/base/date.h"

#include <gtest/gtest.h>

#include <cmath>
#include <cstdlib>
#include <ctime>
#include <limits>

using namespace engine;
using namespace std::chrono_literals;

namespace {

struct Dates : testing::Test {
  void SetUp() override {
    setLocalOffset(9h);
    setWallClock([] { return Date(2026, 12, 18, 20, 15); });
  }
  void TearDown() override {
    setLocalOffset({});
    setWallClock({});
  }
};

}  // namespace

TEST_F(Dates, LocalTimeIsTheSameMoment) {
  const Date utc(2020, 3, 1);
  EXPECT_EQ(utc, utc.toLocal());
  EXPECT_EQ(utc.toLocal().parts().hour, 9);
  EXPECT_EQ(utc.toLocal().ticks() - utc.ticks(), TimeSpan(9h).count());
  EXPECT_EQ(Date::fromTicks(utc.toLocal().ticks(), Zone::Local), utc);
  // 20:15 UTC is already the next day here, which began at 15:00 UTC.
  EXPECT_EQ(Date::localNow().parts().weekday, 6);
  EXPECT_EQ(Date::localNow().startOfDay(), Date(2026, 12, 18, 15));
}

TEST_F(Dates, LocalTimeFollowsDaylightSaving) {
  // Takes back the fixed offset, so that the TZ variable decides.
  setLocalOffset({});
  const char* before = std::getenv("TZ");
  // Copied, as setenv may invalidate the pointer from getenv.
  const std::string kept = before ? before : "";
  setenv("TZ", "CET-1CEST,M3.5.0,M10.5.0/3", 1);
  tzset();
  for (const Date& date : {Date(2020, 1, 10, 12), Date(2020, 7, 10, 12)}) {
    const Date local = date.toLocal();
    const auto [year, month, day, weekday, hour, minute, second] = local.parts();
    // The TZ rule puts winter one hour ahead of UTC and summer two, so noon UTC is 13:00 in
    // January and 14:00 in July.
    EXPECT_EQ(hour, month == 7 ? 14 : 13);
    EXPECT_EQ(Date(year, month, day, hour, minute, second, Zone::Local), date);
  }
  before ? setenv("TZ", kept.c_str(), 1) : unsetenv("TZ");
  tzset();
}

TEST_F(Dates, TicksAndUnixTime) {
  EXPECT_EQ(Date().ticks(), 0);
  // A tick is 100 nanoseconds: 719,162 days from the start of year 1 to 1970, times
  // 864,000,000,000.
  EXPECT_EQ(Date(1970, 1, 1).ticks(), 621'355'968'000'000'000);
  EXPECT_EQ(Date::fromUnix(0), Date(1970, 1, 1));
  EXPECT_DOUBLE_EQ(Date(2020, 3, 1).toUnix(), 1'583'020'800);
  EXPECT_EQ(Date(2028, 2, 28) + 48h, Date(2028, 3, 1));
}

TEST_F(Dates, RangeIsLimited) {
  const Date latest = Date::fromUnix(1e300);
  EXPECT_EQ(latest.parts().year, 9999);
  // Sums stop at the limit instead of overflowing.
  EXPECT_EQ(latest + TimeSpan::max(), latest);
  EXPECT_EQ(latest.toLocal().parts().year, 9999);
  for (const double early : {-1e300, std::nan(""), -std::numeric_limits<double>::infinity()})
    EXPECT_EQ(Date::fromUnix(early), Date());
  EXPECT_EQ(Date() - 1h, Date());
}

TEST_F(Dates, ReadsTexts) {
  // Without a zone, a text is local. Without a date, it means today in its own zone: at +09:00 it
  // is already the 19th, so 03:00 there is 18:00 UTC on the 18th, whereas 03:00Z falls on the 18th
  // itself.
  const std::pair<const char*, Date> cases[] = {
      {"2020-03-01 00:00:00Z", Date(2020, 3, 1)},
      {"2020-03-01T09:30:15.250Z", Date(2020, 3, 1, 9, 30, 15)},
      {"2020-03-01T09:30+09:00", Date(2020, 3, 1, 0, 30)},
      {"2020-03-01T09:30-0330", Date(2020, 3, 1, 13)},
      {"2020-03-01 09:30:00", Date(2020, 3, 1, 0, 30)},
      {"2020-03-01", Date(2020, 2, 29, 15)},
      {"03:00Z", Date(2026, 12, 18, 3)},
      {"03:00", Date(2026, 12, 18, 18)},
      {"03:00+09:00", Date(2026, 12, 18, 18)},
  };
  for (const auto& [text, date] : cases) {
    ASSERT_TRUE(parseDate(text)) << text;
    EXPECT_EQ(toIsoText(*parseDate(text)), toIsoText(date)) << text;
  }
  EXPECT_EQ(parseDate("2020-03-01 09:30:00", Zone::Utc), Date(2020, 3, 1, 9, 30));
  EXPECT_EQ(toIsoText(Date(2026, 12, 18, 13, 30, 0, Zone::Local)), "2026-12-18T04:30:00Z");

  for (const char* wrong : {"", "Z", "soon", "2020-02-30", "2020-13-01", "2020-03-01 24:00", "2020-03-01 09:30 ",
                            "2020-03-01 09:30:00ZZ", "2020-03-01x09:30", "0000-01-01", "12:60", "-2020-03-01"})
    EXPECT_FALSE(parseDate(wrong)) << wrong;
}
