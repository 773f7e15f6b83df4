// Functions that measure times and memory and print the figures. Each .cpp file here is a program of its own:
//
//   int main() { bench::figure("engine.json_read", bench::nanoseconds(readOne) / 1000, "us", "<=50"); }
#pragma once

#include <sys/resource.h>
#include <unistd.h>

#include <algorithm>
#include <chrono>
#include <cstdio>
#include <ctime>
#include <fstream>
#include <string>

namespace bench {

class Stopwatch {
 public:
  double milliseconds() const { return std::chrono::duration<double, std::milli>(Clock::now() - start_).count(); }

 private:
  using Clock = std::chrono::steady_clock;
  Clock::time_point start_ = Clock::now();
};

// Measures the CPU time of this thread, or of the whole process with CLOCK_PROCESS_CPUTIME_ID.
class ThreadWatch {
 public:
  explicit ThreadWatch(clockid_t clock = CLOCK_THREAD_CPUTIME_ID) : clock_(clock) {}
  double milliseconds() const { return now() - start_; }

 private:
  double now() const {
    timespec used;
    clock_gettime(clock_, &used);
    return double(used.tv_sec) * 1e3 + double(used.tv_nsec) * 1e-6;
  }
  clockid_t clock_;
  double start_ = now();
};

// Returns the seconds since this process was started. The kernel gives the start in clock ticks after the boot.
inline double secondsSinceStart() {
  std::ifstream file("/proc/self/stat");
  std::string word;
  for (int i = 0; i < 22; ++i) file >> word;
  timespec now;
  clock_gettime(CLOCK_BOOTTIME, &now);
  return double(now.tv_sec) + double(now.tv_nsec) * 1e-9 - std::stod(word) / double(sysconf(_SC_CLK_TCK));
}

// Returns the memory in use, without the pages of files, such as fonts, which the system can take back.
inline double megabytesHeld() {
  double size = 0, resident = 0, ofFiles = 0;
  std::ifstream("/proc/self/statm") >> size >> resident >> ofFiles;
  return (resident - ofFiles) * double(sysconf(_SC_PAGESIZE)) / 1e6;
}

// Returns the highest memory use so far.
inline double mostMegabytesHeld() {
  rusage used;
  getrusage(RUSAGE_SELF, &used);
  return double(used.ru_maxrss) * 1024 / 1e6;
}

// Returns the time of one call. Other programs can only slow a round down, so the best of several rounds counts; each
// has enough calls to last longer than the clock's steps, and finding out how many warms up the caches.
template <class Call>
double nanoseconds(Call call) {
  const auto round = [&](int calls) {
    const Stopwatch watch;
    for (int i = 0; i < calls; ++i) call();
    return watch.milliseconds();
  };
  int calls = 1;
  while (round(calls) < 20) calls *= 2;
  double best = round(calls);
  for (int i = 0; i < 9; ++i) best = std::min(best, round(calls));
  return best * 1e6 / calls;
}

// Prints a figure; `goal` is like "<=20" or ">=500".
inline void figure(const char* name, double value, const char* unit, const char* goal) {
  std::printf("%s %.*f %s %s\n", name, value < 10 ? 2 : value < 100 ? 1 : 0, value, unit, goal);
  std::fflush(stdout);
}

}  // namespace bench
