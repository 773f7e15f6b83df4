// Formats values as text, alone or in a pattern that is only known at run time. The result is always like "1,234.5",
// whatever the device's language is, so that other devices can read it.
#pragma once

#include <array>
#include <concepts>
#include <cstdint>
#include <optional>
#include <span>
#include <stdexcept>
#include <string>
#include <string_view>
#include <variant>

#include "engine/base/date.h"

namespace engine {

// Thrown for an invalid pattern or form, or a placeholder without an argument.
struct FormatError : std::runtime_error {
  using std::runtime_error::runtime_error;
};

// Value to be formatted. It refers to the caller's text, so it must not outlive the call.
class FormatArgument {
 public:
  template <std::integral T>
    requires(!std::same_as<T, bool> && !std::same_as<T, char>)
  FormatArgument(T value) : value_(std::int64_t(value)) {}
  template <std::same_as<bool> T>
  FormatArgument(T value) : value_(std::string_view(value ? "True" : "False")) {}
  FormatArgument(float value) : value_(value) {}
  FormatArgument(double value) : value_(value) {}
  FormatArgument(Date value) : value_(value) {}
  FormatArgument(const char* value) : value_(std::string_view(value)) {}
  FormatArgument(std::string_view value) : value_(value) {}
  FormatArgument(const std::string& value) : value_(std::string_view(value)) {}

  const auto& value() const { return value_; }

 private:
  std::variant<std::int64_t, float, double, Date, std::string_view> value_;
};

// Forms of numbers: digits like "0.##", "#,##0", "00", "0%"; "N2" (grouped, two decimals), "D2" (at least two digits),
// "X" (hexadecimal). Without a form, integers are written in full, floats with up to 7 digits, doubles with up to 15.
// Forms of dates: yyyy yy MM dd, HH or hh, mm ss, tt (AM or PM) and signs between them; "u" is the moment in UTC.
// Without a form "2026-12-18 09:30:00", which parseDate reads. For texts the form is ignored.
std::string toText(const FormatArgument& value, std::string_view form = "");

std::string formatAll(std::string_view pattern, std::span<const FormatArgument> arguments);

// Replaces "{0}" and "{1:form}" by the arguments; "{{" and "}}" stand for braces. It is an object so that
// argument-dependent lookup can't choose std::format instead.
struct Format {
  template <class... T>
  std::string operator()(std::string_view pattern, const T&... values) const {
    const std::array<FormatArgument, sizeof...(T)> arguments{FormatArgument(values)...};
    return formatAll(pattern, arguments);
  }
};
inline constexpr Format format;

// Like `format`, but returns nullopt where that throws.
template <class... T>
std::optional<std::string> tryFormat(std::string_view pattern, const T&... values) {
  try {
    return format(pattern, values...);
  } catch (const FormatError&) {
    return std::nullopt;
  }
}

}  // namespace engine
