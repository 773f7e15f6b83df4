// Parses a number as it is shown, like "4,846".
#pragma once

#include <string>

inline int shownNumber(std::string text) {
  std::erase(text, ',');
  return std::stoi(text);
}
