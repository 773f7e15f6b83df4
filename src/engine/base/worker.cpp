#include "engine/base/worker.h"

#include <SDL2/SDL_thread.h>

#include <utility>

namespace engine {

void Worker::add(std::function<void()> job) {
  const std::scoped_lock lock(mutex_);
  jobs_.push_back(std::move(job));
  added_.notify_one();
}

bool Worker::isIdle() {
  const std::scoped_lock lock(mutex_);
  return jobs_.empty() && !isBusy_;
}

void Worker::work(const std::stop_token& stop) {
  std::unique_lock lock(mutex_);
  while (added_.wait(lock, stop, [this] { return !jobs_.empty(); }) && !stop.stop_requested()) {
    std::function<void()> job = std::move(jobs_.front());
    jobs_.pop_front();
    isBusy_ = true;
    lock.unlock();
    job();
    job = nullptr;  // frees what it holds before the lock is taken
    lock.lock();
    isBusy_ = false;
  }
  SDL_TLSCleanup();  // jobs may call SDL, which keeps its last error for each thread
}

}  // namespace engine
