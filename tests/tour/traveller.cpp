#include "traveller.h"

#include "engine/app/app.h"
#include "engine/base/format.h"
#include "engine/base/log.h"
#include "engine/draw/screen.h"
#include "engine/ui/inspect.h"
#include "engine/ui/press.h"
#include "net/transport/http_agent.h"

using namespace engine;

namespace {

constexpr float longestWait = 400;  // seconds; more than a battle may take

// Gauges, numbers and words follow their units, also over the edge of the picture.
bool isUnitAtTheEdge(const std::string& fault) {
  return fault.find("/StageUI/") != fault.npos && fault.ends_with("sticks out of the picture");
}

}  // namespace

bool Traveller::travel(std::span<const Station> road) {
  for (const Station& station : road) {
    if (const std::string why = reach(station); !why.empty()) {
      logError(format("the tour is stuck after picture {0}, at \"{1}\": {2}", taken_, station.press, why));
      takePicture("stuck");
      return false;
    }
    if (station.picture) takePicture(station.picture);
  }
  return true;
}

// Why that wasn't possible; empty when it was.
std::string Traveller::reach(const Station& station) {
  HttpAgent::INIT_TIME_CHECK();  // the throttles go by the wall clock, for which the tour takes no time
  if (!station.press.empty())
    if (std::string why = station.text ? typeText(station.press, station.text) : press(station.press); !why.empty())
      return why;
  if (station.until && !app_.runUntil(station.until, longestWait)) return "what it waits for never comes";
  app_.runUntil([] { return false; }, station.seconds);
  return "";
}

void Traveller::takePicture(const std::string& subject) {
  const std::string name = format("{0:00}-{1}.png", ++taken_, subject);
  writeFile(pictures_ / name, encodePng(screen().picture()));
  for (const std::string& fault : faultsInSight())
    if (!isUnitAtTheEdge(fault)) logWarning(pictures_.filename().string() + "/" + name + ": " + fault);
}
