#include "engine/app/frame_watch.h"

#include <pthread.h>
#include <time.h>

#include <atomic>
#include <condition_variable>
#include <mutex>
#include <thread>

namespace engine::frame_watch {

namespace {

std::atomic<unsigned> beginsAndEnds = 0;  // odd during a frame

std::mutex mutex;
std::string lastNotice = "The game froze, so it has closed.";

std::chrono::nanoseconds workOf(clockid_t thread) {
  timespec time{};
  clock_gettime(thread, &time);
  return std::chrono::seconds(time.tv_sec) + std::chrono::nanoseconds(time.tv_nsec);
}

// Returns when a frame has taken too long, or when the program ends.
bool isTooLong(const std::stop_token& over, clockid_t loop, const Patience& patience) {
  std::condition_variable_any never;
  std::unique_lock lock(mutex);
  unsigned frame = 0;
  int looks = 0;
  std::chrono::nanoseconds before{};
  while (!never.wait_for(lock, over, patience.betweenLooks, [&over] { return over.stop_requested(); })) {
    const unsigned now = beginsAndEnds;
    if (now % 2 == 0 || now != frame) {
      frame = now;
      looks = 0;
      before = workOf(loop);
      continue;
    }
    ++looks;
    if (looks >= patience.looks || workOf(loop) - before >= patience.work) return true;
  }
  return false;
}

}  // namespace

void begin(std::function<void(const std::string& notice)> end, Patience patience) {
  clockid_t loop{};
  pthread_getcpuclockid(pthread_self(), &loop);
  static std::jthread watcher;  // ends before what it uses
  watcher = std::jthread([=](const std::stop_token& over) {
    if (!isTooLong(over, loop, patience)) return;
    const std::scoped_lock lock(mutex);
    end(lastNotice);
  });
}

void setNotice(const std::string& notice) {
  const std::scoped_lock lock(mutex);
  lastNotice = notice;
}

Frame::Frame() { ++beginsAndEnds; }
Frame::~Frame() { ++beginsAndEnds; }

}  // namespace engine::frame_watch
