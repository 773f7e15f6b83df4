// Limits how often each player may do something, such as write in a chat. Restarting the server forgets the counts.
#pragma once

#include <algorithm>
#include <chrono>
#include <deque>
#include <string>

class Throttle {
 public:
  using Seconds = std::chrono::duration<double>;

  Throttle(int most, Seconds span) : most_(most), span_(span) {}

  // Counts one use, unless `user` has reached the limit within the span. `now` may come from the server's stopwatch.
  bool allows(const std::string& user, Seconds now = std::chrono::steady_clock::now().time_since_epoch()) {
    while (!uses_.empty() && now - uses_.front().time > span_) uses_.pop_front();
    if (std::ranges::count(uses_, user, &Use::user) >= most_) return false;
    uses_.push_back({user, now});
    return true;
  }

 private:
  struct Use {
    std::string user;
    Seconds time;
  };

  const int most_;
  const Seconds span_;
  std::deque<Use> uses_;  // the oldest first
};
