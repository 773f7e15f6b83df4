// Limits how much is kept of the past.
#pragma once

#include <iterator>
#include <map>
#include <utility>

// Appends the value, and removes the oldest one if there are more than `most`.
template <class List>
void keepLast(List& list, typename List::value_type value, std::size_t most) {
  list.push_back(std::move(value));
  if (list.size() > most) list.erase(list.begin());
}

// For values by their weeks or months: if there are more than `most`, removes the one that is farthest from `now`.
// After a wrong clock, some are of later times.
template <class Value>
void keepNearest(std::map<int, Value>& values, int now, std::size_t most) {
  if (values.size() <= most) return;
  const auto first = values.begin(), last = std::prev(values.end());
  values.erase(now - first->first < last->first - now ? last : first);
}
