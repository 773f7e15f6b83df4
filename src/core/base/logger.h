// Log for developers: each line has its time and source location.
//   Logger::Debug("{0} of {1} units placed", placed, all);
#pragma once

#include <source_location>
#include <string>
#include <string_view>

#include "engine/base/format.h"
#include "engine/base/log.h"

class Logger {
 public:
  // A text with the source location of the call.
  struct Message {
    template <std::convertible_to<std::string_view> Text>
    Message(const Text& pattern, std::source_location place = std::source_location::current())
        : text(pattern), at(place) {}
    std::string_view text;
    std::source_location at;
  };

  // Switches logging on or off; on by default.
  static void Init(bool enable) { _enable = enable; }
  static bool IsEnable() { return _enable; }

  template <class... T>
  static void Debug(const Message& message, const T&... arguments) {
    write(engine::LogLevel::Log, message, arguments...);
  }
  template <class... T>
  static void Warning(const Message& message, const T&... arguments) {
    write(engine::LogLevel::Warning, message, arguments...);
  }
  template <class... T>
  static void Error(const Message& message, const T&... arguments) {
    write(engine::LogLevel::Error, message, arguments...);
  }

  // Returns "unit" for "scene/unit.cpp".
  static std::string_view GetClassName(std::string_view filepath);

 private:
  template <class... T>
  static void write(engine::LogLevel level, const Message& message, const T&... arguments) {
    if (!_enable) return;
    put(level, sizeof...(T) ? engine::format(message.text, arguments...) : std::string(message.text), message.at);
  }
  static void put(engine::LogLevel level, const std::string& text, const std::source_location& at);

  static inline bool _enable = true;
};
