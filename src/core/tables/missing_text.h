// The game shows a text that there isn't as an empty one. Tests and the tour want to hear of it.
#pragma once

#include <string_view>
#include <utility>

inline void (*whenTextIsMissing)(std::string_view key) = nullptr;

// While one lives nobody hears of it: for code that tries whether there is a text.
class TextsMayBeMissing {
 public:
  ~TextsMayBeMissing() { whenTextIsMissing = hearer_; }

 private:
  const decltype(whenTextIsMissing) hearer_ = std::exchange(whenTextIsMissing, nullptr);
};
