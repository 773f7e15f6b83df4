// Plays the client along its main road and saves a picture of each screen.
#pragma once

#include "engine/base/files.h"

namespace engine {
class App;
}

// False, with a log line, where the road was blocked.
bool playTour(engine::App& app, const engine::Path& folder);
