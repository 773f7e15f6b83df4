#include "net/server_clock.h"

#include <atomic>
#include <chrono>
#include <cmath>

#include "engine/base/number.h"

using engine::Date;

namespace {

constexpr double tolerance = 5;      // seconds; a smaller difference may only come from a slow reply
constexpr double longestStop = 600;  // seconds for which the server's time stands still

std::atomic<double> correction = 0;

}  // namespace

double server_clock::systemTime() {
  return std::chrono::duration<double>(std::chrono::system_clock::now().time_since_epoch()).count();
}

std::string server_clock::reading() { return std::to_string(std::int64_t(Date::utcNow().toUnix())); }

void server_clock::run(double (*clock)()) {
  static std::atomic<double> latest;
  latest = 0;
  engine::setWallClock([clock] {
    const double now = clock();
    if (now > latest || now < latest - longestStop) latest = now;
    return Date::fromUnix(latest);
  });
}

void server_clock::follow() {
  engine::setWallClock([] { return Date::fromUnix(systemTime() + correction); });
}

void server_clock::hear(const std::string& reading) {
  const std::optional<std::int64_t> told = engine::parseLong(reading);
  if (!told) return;
  const double difference = double(*told) - systemTime();
  correction = std::abs(difference) < tolerance ? 0 : difference;
}
