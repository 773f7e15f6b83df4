#include "net/server_clock.h"

#include <algorithm>
#include <atomic>
#include <chrono>
#include <cmath>

#include "engine/base/log.h"
#include "engine/base/number.h"

using engine::Date;

namespace {

constexpr double tolerance = 5;  // seconds; a smaller difference may only come from a slow reply
// The longest time for which the server's time stands still, in seconds. Two systems on one computer can disagree about
// the clock by as much as the time zones of the world differ from UTC.
constexpr double longestStop = 15 * 3600;

std::atomic<double> correction = 0;

double deviceTime() {
  return std::chrono::duration<double>(std::chrono::system_clock::now().time_since_epoch()).count();
}

}  // namespace

std::string server_clock::reading() { return std::to_string(std::int64_t(Date::utcNow().toUnix())); }

Date server_clock::systemTime() { return Date::fromUnix(deviceTime()); }

void server_clock::runFrom(Date saved, Date firstKnown) {
  static std::atomic<double> latest, earliest;
  latest = saved.toUnix();
  earliest = firstKnown.toUnix();
  const auto standsStill = [](double now) { return latest > now && (latest <= now + longestStop || now < earliest); };
  if (const double now = deviceTime(); latest > now + tolerance)
    engine::logWarning(
        "the system's clock is behind the last saved time, " + engine::toIsoText(saved) +
        (standsStill(now) ? ", so the server's stands still until then" : ", which must have been wrong"));
  engine::setWallClock([standsStill] {
    const double now = deviceTime();
    if (!standsStill(now)) latest = now;
    return Date::fromUnix(latest);
  });
}

void server_clock::follow() {
  engine::setWallClock([] { return Date::fromUnix(deviceTime() + correction); });
}

void server_clock::hear(const std::string& reading) {
  const std::optional<std::int64_t> told = engine::parseLong(reading);
  if (!told) return;
  const double difference = double(*told) - deviceTime();
  correction = std::abs(difference) < tolerance ? 0 : difference;
}
