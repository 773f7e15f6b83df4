// Writes values as text, alone or into a pattern that is only known at run time. Always "1,234.5", whatever the
// device's language, so that what one device writes another can read.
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

// A pattern or form that makes no sense, or a place without an argument.
struct FormatError : std::runtime_error {
  using std::runtime_error::runtime_error;
};

// One value to be written; refers to texts, so it lives within a call only.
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
// "X" (hexadecimal). Without a form whole numbers have no ".", others up to 7 digits, doubles up to 15.
// Forms of dates: yyyy yy MM dd, HH or hh, mm ss, tt (AM or PM) and signs between them; "u" is the moment in UTC.
// Without a form "2026-12-18 09:30:00", which parseDate reads. Texts take no notice of a form.
std::string toText(const FormatArgument& value, std::string_view form = "");

std::string formatAll(std::string_view pattern, std::span<const FormatArgument> arguments);

// Fills "{0}" and "{1:form}" with the arguments; "{{" and "}}" stand for braces.
// An object, so that no std::format is ever taken in its place.
struct Format {
  template <class... T>
  std::string operator()(std::string_view pattern, const T&... values) const {
    const std::array<FormatArgument, sizeof...(T)> arguments{FormatArgument(values)...};
    return formatAll(pattern, arguments);
  }
};
inline constexpr Format format;

// None where `format` throws.
template <class... T>
std::optional<std::string> tryFormat(std::string_view pattern, const T&... values) {
  try {
    return format(pattern, values...);
  } catch (const FormatError&) {
    return std::nullopt;
  }
}

}  // namespace engine
