#include "tour.h"

#include "engine/app/app.h"
#include "engine/base/log.h"
#include "engine/draw/screen.h"
#include "engine/scene/world.h"
#include "engine/ui/press.h"

using namespace engine;

namespace {

struct Station {
  const char* press;  // what leads there; none for the first
  float seconds;      // until everything has come to rest
  const char* picture;
};

constexpr Station road[] = {
    {"", 1.5f, "1-world.png"},
    {"Tabs/Controls", 0.5f, "2-controls.png"},
    {"Tabs/Texts", 0.5f, "3-texts.png"},
};

}  // namespace

bool playTour(App& app, const Path& folder) {
  if (!loadScene("Gallery")) return false;
  for (const Station& station : road) {
    if (*station.press) {
      if (const std::string why = press(station.press); !why.empty()) {
        logError("the tour is stuck at " + std::string(station.press) + ": " + why);
        return false;
      }
    }
    app.runFor(station.seconds);
    writeFile(folder / station.picture, encodePng(screen().picture()));
  }
  return true;
}
