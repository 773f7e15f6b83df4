#include "engine/data/draw_ahead.h"

#include <malloc.h>

#include <atomic>
#include <condition_variable>
#include <deque>
#include <future>
#include <memory>
#include <mutex>
#include <thread>

namespace engine {

namespace {

class Job {
 public:
  explicit Job(std::function<PackedBitmap()> draw) : draw_(std::move(draw)) {}

  void run() {
    if (!isBegun_.exchange(true)) draw_();
  }
  // Throws what went wrong, also on the other thread.
  PackedBitmap picture() {
    run();
    return picture_.get();
  }

 private:
  std::packaged_task<PackedBitmap()> draw_;
  std::future<PackedBitmap> picture_ = draw_.get_future();
  std::atomic<bool> isBegun_ = false;
};

class Draughtsman {
 public:
  void add(const std::shared_ptr<Job>& job) {
    const std::lock_guard lock(mutex_);
    jobs_.push_back(job);
    added_.notify_one();
  }
  bool rests() {
    const std::lock_guard lock(mutex_);
    return jobs_.empty() && !isDrawing_;
  }

 private:
  void work(const std::stop_token& stop) {
    std::unique_lock lock(mutex_);
    while (added_.wait(lock, stop, [this] { return !jobs_.empty(); }) && !stop.stop_requested()) {
      const std::shared_ptr<Job> job = jobs_.front().lock();
      jobs_.pop_front();
      isDrawing_ = true;
      lock.unlock();
      if (job) job->run();
      lock.lock();
      isDrawing_ = false;
    }
  }

  std::mutex mutex_;
  std::condition_variable_any added_;
  std::deque<std::weak_ptr<Job>> jobs_;
  bool isDrawing_ = false;
  std::jthread thread_{[this](const std::stop_token& stop) { work(stop); }};  // last: it ends before the others go
};

std::unique_ptr<Draughtsman> draughtsman;

// Pictures come and go by the megabyte. Among the small things they would leave gaps that nothing fills again, so each
// large piece gets memory of its own, which the system takes back. The rest is kept, for all threads.
void arrangeMemory() {
  mallopt(M_ARENA_MAX, 1);
  mallopt(M_MMAP_THRESHOLD, 64 << 10);
  mallopt(M_TRIM_THRESHOLD, 64 << 20);
  mallopt(M_TOP_PAD, 4 << 20);
}

}  // namespace

DrawingAhead::DrawingAhead() {
  arrangeMemory();
  draughtsman = std::make_unique<Draughtsman>();
}

DrawingAhead::~DrawingAhead() { draughtsman.reset(); }

std::function<PackedBitmap()> drawnAhead(std::function<PackedBitmap()> draw) {
  if (!draughtsman) return draw;
  const auto job = std::make_shared<Job>(std::move(draw));
  draughtsman->add(job);
  return [job] { return job->picture(); };
}

bool isAllDrawnAhead() { return draughtsman && draughtsman->rests(); }

}  // namespace engine
