// Limits how much is kept of the past.
#pragma once

#include <cstddef>
#include <utility>

// Accounts and clans keep this many of the last days, weeks or months, in the order in which they have left them. After
// a wrong clock they come back to one of these, and go on with it.
inline constexpr std::size_t periodsKept = 8;

// Appends the value, and removes the oldest one if there are more than `most`.
template <class List>
void keepLast(List& list, typename List::value_type value, std::size_t most) {
  list.push_back(std::move(value));
  if (list.size() > most) list.erase(list.begin());
}
