// The battle points that a unit has collected for one of its two active skills.
#pragma once

#include <algorithm>
#include <utility>

class BattlePoints {
 public:
  int now() const { return now_; }
  int max() const { return max_; }
  bool areFull() const { return now_ >= max_; }

  void setMax(int max) { max_ = std::max(leastMax, max); }
  void addOne() { ++now_; }  // also beyond the maximum
  void addWithin(int value) { now_ = std::clamp(now_ + value, 0, max_); }
  void fill() { now_ = max_; }
  void clear() { now_ = 0; }

  // Marks the points as those that a buff gives for the skill's first use. takeGiftBack removes them after that use, or
  // together with the buff.
  void markAsGift() { isGift_ = true; }
  bool takeGiftBack() {  // returns false if there were none
    if (!std::exchange(isGift_, false)) return false;
    clear();
    return true;
  }

 private:
  static constexpr int leastMax = 2;  // so that no skill is ready after every single attack

  int now_ = 0, max_ = 0;
  bool isGift_ = false;
};
