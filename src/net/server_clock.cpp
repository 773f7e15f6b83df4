#include "net/server_clock.h"

#include <atomic>
#include <chrono>
#include <cmath>

#include "engine/base/number.h"

using engine::Date;

namespace {

constexpr double tolerance = 5;  // seconds; a smaller difference may only come from a slow reply

std::atomic<double> correction = 0;

double deviceTime() {
  return std::chrono::duration<double>(std::chrono::system_clock::now().time_since_epoch()).count();
}

}  // namespace

std::string server_clock::reading() { return std::to_string(std::int64_t(Date::utcNow().toUnix())); }

void server_clock::follow() {
  engine::setWallClock([] { return Date::fromUnix(deviceTime() + correction); });
}

void server_clock::hear(const std::string& reading) {
  const std::optional<std::int64_t> told = engine::parseLong(reading);
  if (!told) return;
  const double difference = double(*told) - deviceTime();
  correction = std::abs(difference) < tolerance ? 0 : difference;
}
