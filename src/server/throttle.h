// How often each may do what all others pay for. The server forgets it when it ends.
#pragma once

#include <algorithm>
#include <chrono>
#include <deque>
#include <string>

class Throttle {
 public:
  using Seconds = std::chrono::duration<double>;

  Throttle(int most, Seconds span) : most_(most), span_(span) {}

  // Counts it, unless that one has done it too often lately. Whoever goes by the server's stopwatch says its time.
  bool allows(const std::string& who, Seconds now = std::chrono::steady_clock::now().time_since_epoch()) {
    while (!deeds_.empty() && (deeds_.size() >= mostDeeds || now - deeds_.front().time > span_)) deeds_.pop_front();
    if (std::ranges::count(deeds_, who, &Deed::who) >= most_) return false;
    deeds_.push_back({who, now});
    return true;
  }
  // Until one who wasn't allowed to may do it again.
  Seconds waitOf(const std::string& who, Seconds now = std::chrono::steady_clock::now().time_since_epoch()) const {
    return std::ranges::find(deeds_, who, &Deed::who)->time + span_ - now;
  }

 private:
  struct Deed {
    std::string who;
    Seconds time;
  };
  static constexpr std::size_t mostDeeds = 10'000;  // of all

  const int most_;
  const Seconds span_;
  std::deque<Deed> deeds_;  // the oldest first
};
