#include "tools/tour/tour.h"

#include <sys/wait.h>
#include <unistd.h>

#include <cstdio>
#include <map>
#include <thread>

#include "core/tables/lang.h"
#include "core/tables/missing_text.h"
#include "engine/base/format.h"
#include "engine/base/log.h"
#include "tools/tour/outing.h"
#include "tools/tour/road.h"

using namespace engine;

namespace {

constexpr int narrow = 1280, wide = 1560;

// One road in one language.
struct Journey {
  const Road* road;
  std::string language;
  int width;
  Path folder;

  std::string title() const { return format("{0} ({1}, {2})", std::string(road->name), language, width); }
  std::string pictureName() const { return format("{0:00}-{1}", int(road->chapter), std::string(road->name)); }
};

class Complaints {
 public:
  Complaints() {
    whenTextIsMissing = [](std::string_view key) { logWarning("there is no text " + std::string(key)); };
  }
  ~Complaints() { removeLogListener(listener_); }
  bool none() const {
    tellOtherThreadsLines();
    return count_ == 0;
  }

 private:
  int count_ = 0;
  const int listener_ =
      addLogListener([this](std::string_view, std::string_view, LogLevel level) { count_ += level != LogLevel::Log; });
};

void follow(const Journey& journey, Traveller& traveller) {
  try {
    journey.road->travel(traveller);
  } catch (const Traveller::NotWithThisServer& reason) {
    std::printf("%s is left out: %s\n", journey.title().c_str(), reason.what());
  } catch (const std::exception& problem) {
    logError(journey.title() + " is stuck: " + problem.what());
    traveller.look("stuck");
  }
}

bool travel(const Journey& journey) {
  for (const std::string& old : listFiles(journey.folder, journey.pictureName() + "-[0-9][0-9]-*.png"))
    deleteFile(journey.folder / old);
  const Complaints complaints;
  Outing outing(journey.language, journey.width, journey.folder / journey.pictureName(), 1, journey.road->server);
  follow(journey, outing.traveller());
  return complaints.none();
}

// As many at a time as the machine has cores.
bool travelSideBySide(const std::vector<Journey>& journeys) {
  std::map<pid_t, const Journey*> underWay;
  bool areAllOpen = true;
  const auto awaitOne = [&] {
    int status = 0;
    const auto ended = underWay.extract(::wait(&status));
    if (!ended) return;
    std::printf("%s: %s\n", ended.mapped()->title().c_str(), status == 0 ? "done" : "FAILED");
    areAllOpen &= status == 0;
  };
  for (const Journey& journey : journeys) {
    while (underWay.size() >= std::max(std::thread::hardware_concurrency(), 1u)) awaitOne();
    std::fflush(nullptr);
    const pid_t process = fork();
    if (process < 0) throw std::runtime_error("no process can be started for " + journey.title());
    if (process == 0) std::exit(travel(journey) ? 0 : 1);
    underWay[process] = &journey;
  }
  while (!underWay.empty()) awaitOne();
  return areAllOpen;
}

}  // namespace

std::vector<std::string> Tour::roads() {
  std::vector<std::string> names;
  for (const Road* const one : Road::all()) names.emplace_back(one->name);
  return names;
}

std::vector<std::string> Tour::languages() {
  std::vector<std::string> names;
  for (const Lang::Language one : Lang::langValues) names.push_back(nameOf(one));
  return names;
}

bool Tour::play() const {
  std::vector<Journey> journeys;
  for (const Road* const one : Road::all()) {
    if (!road.empty() && one->name != road) continue;
    if (!language.empty())
      journeys.push_back({one, language, width.value_or(narrow), pictures});
    else
      for (const Lang::Language each : Lang::langValues)
        journeys.push_back({one, nameOf(each), width.value_or(each % 2 ? wide : narrow), pictures / nameOf(each)});
  }
  return journeys.size() == 1 ? travel(journeys.front()) : travelSideBySide(journeys);
}
