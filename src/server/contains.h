// Whether a list contains a value, as std::ranges::contains does in C++23.
#pragma once

#include <algorithm>

template <class List, class Value>
bool contains(const List& list, const Value& value) {
  return std::ranges::find(list, value) != std::ranges::end(list);
}
