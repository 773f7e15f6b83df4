// The whole client with a server of its own, on a device that has never played.
#pragma once

#include "engine/data/draw_ahead.h"
#include "engine/ui/press.h"
#include "frames.h"
#include "server/game_server.h"
#include "tour/tour_process.h"

namespace bench {

class Visit {
 public:
  TourDriver& player() { return process.driver(); }

 private:
  const engine::DrawingAhead ahead;  // as in a window
  TourProcess process{"eng", 1280, {}};
};

// The first frame includes the press.
inline double slowestAfter(engine::App& app, const std::string& button, int frames = 60) {
  const auto pressAtFirst = [&button](int frame) {
    if (frame > 0) return;
    if (const std::string problem = engine::press(button); !problem.empty()) throw TourDriver::Stuck(problem);
  };
  return drawnFrames(app, frames, pressAtFirst).longest();
}

}  // namespace bench
