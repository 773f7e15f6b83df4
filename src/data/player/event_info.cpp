#include "data/player/event_info.h"

#include <algorithm>
#include <numeric>

#include "core/tables/text_numbers.h"

namespace {
const TextNumber ofFolio("battlesForFolio", EventFoolsDay::battlesForGift);
const TextNumber lost("lostLetters", [] {
  const auto& counts = EventWordCompletionInfo::WORD_LETTER_COUNTS;
  return std::accumulate(counts.begin(), counts.end(), 0);
});
}  // namespace

// Adds today's battles by mode. Each mode earns one point a day.
void EventWordCompletionInfo::count(int world, int league, int defence, int summon) {
  const std::pair<int*, int> modes[] = {{&d_w, world}, {&d_l, league}, {&d_d, defence}, {&d_s, summon}};
  for (std::size_t i = 0; i < MISSION_COUNTS.size(); ++i) {
    const auto [today, more] = modes[i];
    if (more > 0 && (*today += more) == MISSION_COUNTS[i]) ++t_p;
  }
}

void EventFoolsDay::setCount(KIND kind, int battles) {
  if (kind == l) l_p = std::min(battles, battlesForGift);
}
