// Limits how often each player may do something, such as write in a chat. Restarting the server forgets the counts.
#pragma once

#include <algorithm>
#include <chrono>
#include <deque>
#include <string>

class Throttle {
 public:
  Throttle(int most, std::chrono::seconds span) : most_(most), span_(span) {}

  // Counts one use, unless `user` has reached the limit within the span.
  bool allows(const std::string& user) {
    const Clock::time_point now = Clock::now();
    while (!uses_.empty() && now - uses_.front().time > span_) uses_.pop_front();
    if (std::ranges::count(uses_, user, &Use::user) >= most_) return false;
    uses_.push_back({user, now});
    return true;
  }

 private:
  using Clock = std::chrono::steady_clock;
  struct Use {
    std::string user;
    Clock::time_point time;
  };

  const int most_;
  const std::chrono::seconds span_;
  std::deque<Use> uses_;  // the oldest first
};
