// Plays the client along its main road and saves a picture of each screen.
#pragma once

#include "engine/base/files.h"

namespace engine {
class App;
}

// A device on which the game was never played, for as long as this lives.
class NewDevice {
 public:
  NewDevice();
  ~NewDevice();

 private:
  const engine::Path root_;
};

// It needs such a device. False, with a log line, where the road was blocked.
bool playTour(engine::App& app, const engine::Path& folder);
