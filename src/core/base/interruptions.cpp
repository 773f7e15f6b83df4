/*
 * Answers whether something may interrupt by asking registered functions which moments are now.
 * Nothing is cached, so an answer holds only for the time of the call. A moment without a
 * registered function counts as not now.
 */
#include "core/base/interruptions.h"

#include <algorithm>
#include <initializer_list>
#include <utility>
#include <vector>

namespace {

// The list is created at its first use, so it exists even when other files register during static
// initialization.
std::vector<std::pair<Moment, bool (*)()>>& moments() {
  static std::vector<std::pair<Moment, bool (*)()>> all;
  return all;
}

bool isNowAnyOf(std::initializer_list<Moment> some) {
  return std::ranges::any_of(
      moments(), [some](const auto& known) { return std::ranges::count(some, known.first) > 0 && known.second(); });
}

}  // namespace

int registerMoment(Moment moment, bool (*isNow)()) {
  moments().emplace_back(moment, isNow);
  return 0;
}

bool isNow(Moment moment) { return isNowAnyOf({moment}); }

bool mayInterrupt(Interruption by) {
  using enum Moment;
  switch (by) {
    case Interruption::Notice: return !isNowAnyOf({Loading, Lesson, DarkScreen, Pause, CutScene});
    // Windows obey all the rules of notices and two more.
    case Interruption::Window: return mayInterrupt(Interruption::Notice) && !isNowAnyOf({BattleOver, Window});
    case Interruption::Announcement: return !isNowAnyOf({Loading, Lesson, DarkScreen, CutScene});
    case Interruption::ChainAttack: return !isNowAnyOf({Pause});
  }
  return true;
}
