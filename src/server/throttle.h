// How often each may do what all others pay for. The server forgets it when it ends.
#pragma once

#include <algorithm>
#include <chrono>
#include <deque>
#include <string>

class Throttle {
 public:
  Throttle(int most, std::chrono::seconds span) : most_(most), span_(span) {}

  // Counts it, unless that one has done it too often lately.
  bool allows(const std::string& who) {
    const Clock::time_point now = Clock::now();
    while (!deeds_.empty() && (deeds_.size() >= mostDeeds || now - deeds_.front().time > span_)) deeds_.pop_front();
    if (std::ranges::count(deeds_, who, &Deed::who) >= most_) return false;
    deeds_.push_back({who, now});
    return true;
  }

 private:
  using Clock = std::chrono::steady_clock;
  struct Deed {
    std::string who;
    Clock::time_point time;
  };
  static constexpr std::size_t mostDeeds = 10'000;  // of all

  const int most_;
  const std::chrono::seconds span_;
  std::deque<Deed> deeds_;  // the oldest first
};
