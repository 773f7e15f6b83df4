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
  const engine::DrawingAhead ahead;  // draws pictures ahead, as a window does
  TourProcess process{"eng", 1280, {}};
};

// Presses a button, and returns the time of the slowest frame from then on.
inline double slowestAfter(engine::App& app, const std::string& button, int frames = 60) {
  const auto pressAtFirst = [&button](int frame) {
    if (frame > 0) return;
    if (const std::string problem = engine::press(button); !problem.empty()) throw TourDriver::Stuck(problem);
  };
  return drawnFrames(app, frames, pressAtFirst).longest();
}

}  // namespace bench
