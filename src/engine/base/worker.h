#pragma once

#include <condition_variable>
#include <deque>
#include <functional>
#include <mutex>
#include <thread>

namespace engine {

// Thread that runs jobs in the order in which they were added. Its destructor waits for the running job and drops the
// others.
class Worker {
 public:
  void add(std::function<void()> job);
  bool isIdle();

 private:
  void work(const std::stop_token& stop);

  std::mutex mutex_;
  std::condition_variable_any added_;
  std::deque<std::function<void()>> jobs_;
  bool isBusy_ = false;
  // Last, so that the thread ends before the other members are destroyed.
  std::jthread thread_{[this](const std::stop_token& stop) { work(stop); }};
};

}  // namespace engine
