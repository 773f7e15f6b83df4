// Called when a text is missing; the game shows an empty text instead. Set by tests and the tour.
#pragma once

#include <string_view>
#include <utility>

inline void (*whenTextIsMissing)(std::string_view key) = nullptr;

// While an instance exists, missing texts aren't reported: for code that checks whether a text exists.
class TextsMayBeMissing {
 public:
  ~TextsMayBeMissing() { whenTextIsMissing = previousHandler_; }

 private:
  const decltype(whenTextIsMissing) previousHandler_ = std::exchange(whenTextIsMissing, nullptr);
};
