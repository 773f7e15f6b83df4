// Times of frames that are drawn, in milliseconds. All processors share the drawing, so other programs that run
// meanwhile make these figures worse.
#pragma once

#include <sched.h>

#include <filesystem>
#include <functional>
#include <vector>

#include "bench.h"
#include "engine/app/app.h"
#include "engine/draw/screen.h"

namespace bench {

// Draws a frame, and returns its time with that of `before`.
inline double drawnFrame(engine::App& app, const std::function<void()>& before = {}) {
  const Stopwatch watch;
  if (before) before();
  app.frame();
  engine::screen().picture();
  return watch.milliseconds();
}

class FrameTimes {
 public:
  explicit FrameTimes(std::vector<double> times) : sorted(std::move(times)) { std::ranges::sort(sorted); }

  double percentile(std::size_t rank) const { return sorted.at(sorted.size() * rank / 100); }
  double median() const { return percentile(50); }
  double longest() const { return sorted.at(sorted.size() - 1); }

 private:
  std::vector<double> sorted;
};

inline FrameTimes drawnFrames(engine::App& app, int count, const std::function<void(int frame)>& before = {}) {
  std::vector<double> times;
  for (int frame = 0; frame < count; ++frame)
    times.push_back(drawnFrame(app, [&] {
      if (before) before(frame);
    }));
  return FrameTimes(std::move(times));
}

// Keeps all threads on one processor as long as it exists. Two processors are often one core, and each is slower while
// the other works.
class OneProcessor {
 public:
  OneProcessor() {
    sched_getaffinity(0, sizeof allowed, &allowed);
    cpu_set_t one;
    CPU_ZERO(&one);
    CPU_SET(sched_getcpu(), &one);
    keepTo(one);
  }
  ~OneProcessor() { keepTo(allowed); }
  OneProcessor(const OneProcessor&) = delete;

 private:
  static void keepTo(const cpu_set_t& processors) {
    for (const auto& thread : std::filesystem::directory_iterator("/proc/self/task"))
      sched_setaffinity(std::stoi(thread.path().filename()), sizeof processors, &processors);
  }

  cpu_set_t allowed;
};

// Returns the CPU time of each frame, all threads together, which other programs hardly affect.
inline std::vector<double> processorTimes(engine::App& app, int count) {
  const OneProcessor processor;
  std::vector<double> times;
  for (int frame = 0; frame < count; ++frame) {
    const ThreadWatch watch(CLOCK_PROCESS_CPUTIME_ID);
    drawnFrame(app);
    times.push_back(watch.milliseconds());
  }
  return times;
}

inline FrameTimes drawnWhile(engine::App& app, const std::function<bool()>& goesOn) {
  std::vector<double> times;
  while (goesOn()) times.push_back(drawnFrame(app));
  return FrameTimes(std::move(times));
}

}  // namespace bench
