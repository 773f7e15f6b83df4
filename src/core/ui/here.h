// A reply that opens something does so only where the player still is:
//
//   TimeUpdate::Request(whileHere([](const TimeUpdate&) { openIsland(); }));
#pragma once

#include <utility>

class Here {
 public:
  static void leave() { ++number; }  // for another scene or view
  static int now() { return number; }

 private:
  static inline int number = 0;
};

template <class Call>
auto whileHere(Call later) {
  return [asked = Here::now(), later = std::move(later)](auto&&... arguments) {
    if (asked == Here::now()) later(arguments...);
  };
}
