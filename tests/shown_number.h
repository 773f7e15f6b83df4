// The number that a player reads, as in "4,846".
#pragma once

#include <string>

inline int shownNumber(std::string text) {
  std::erase(text, ',');
  return std::stoi(text);
}
