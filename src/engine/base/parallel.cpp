/*
 * Keeps a crew of threads that sleep between jobs. `run` publishes the work and its count, wakes
 * the crew, takes numbers itself along with them, and waits until `done_` reaches `count_`. One
 * mutex guards this shared state.
 */
#include "engine/base/parallel.h"

#include <algorithm>
#include <condition_variable>
#include <exception>
#include <mutex>
#include <thread>
#include <utility>
#include <vector>

namespace engine {

namespace {

constexpr int mostWorkers = 8;

class Crew {
 public:
  Crew() {
    // Begins at 1 because the caller is a worker too; with one worker no thread is started.
    for (int i = 1; i < workers(); ++i) threads_.emplace_back([this](const std::stop_token& stop) { help(stop); });
  }

  void run(int count, const std::function<void(int)>& work) {
    std::unique_lock lock(mutex_);
    work_ = &work;
    count_ = count;
    next_ = done_ = 0;
    started_.notify_all();
    take(lock);
    // All numbers may be taken while some calls still run, and these use the caller's `work`, so
    // returning earlier would leave `work_` dangling.
    finished_.wait(lock, [this] { return done_ == count_; });
    // The other calls still run after a failure; the last one recorded is thrown, and cleared for
    // the next run.
    if (failure_) std::rethrow_exception(std::exchange(failure_, nullptr));
  }

 private:
  void help(const std::stop_token& stop) {
    std::unique_lock lock(mutex_);
    while (started_.wait(lock, stop, [this] { return next_ < count_; })) take(lock);
  }

  void take(std::unique_lock<std::mutex>& lock) {
    while (next_ < count_) {
      const int number = next_++;
      lock.unlock();
      std::exception_ptr failure;
      try {
        (*work_)(number);
      } catch (...) {
        failure = std::current_exception();
      }
      lock.lock();
      if (failure) failure_ = failure;
      if (++done_ == count_) finished_.notify_one();
    }
  }

  std::mutex mutex_;
  std::condition_variable_any started_;
  std::condition_variable finished_;
  const std::function<void(int)>* work_ = nullptr;
  int count_ = 0, next_ = 0, done_ = 0;
  std::exception_ptr failure_;
  std::vector<std::jthread> threads_;  // last, so that the threads end before the other members are destroyed
};

}  // namespace

int workers() {
  // hardware_concurrency may return 0 if unknown, which becomes 1.
  static const int number = std::clamp(int(std::thread::hardware_concurrency()), 1, mostWorkers);
  return number;
}

void inParallel(int count, const std::function<void(int)>& work) {
  static Crew crew;
  crew.run(count, work);
}

}  // namespace engine
