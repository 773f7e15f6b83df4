// Time of the client and the server. It stands still until the test changes it.
#pragma once

#include <atomic>
#include <memory>

#include "engine/base/date.h"

class TestClock {
 public:
  explicit TestClock(engine::Date start) : ticks_(std::make_shared<std::atomic<std::int64_t>>(start.ticks())) {
    engine::setWallClock([ticks = ticks_] { return engine::Date::fromTicks(*ticks); });
  }
  operator engine::Date() const { return engine::Date::fromTicks(*ticks_); }
  engine::Date operator+(engine::TimeSpan span) const { return engine::Date(*this) + span; }
  TestClock& operator=(engine::Date date) { return *ticks_ = date.ticks(), *this; }

 private:
  // Shared, as the server's thread reads the time until it stops.
  const std::shared_ptr<std::atomic<std::int64_t>> ticks_;
};
