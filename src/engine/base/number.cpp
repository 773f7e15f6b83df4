/*
 * Reads the four number types through one template based on std::from_chars, which ignores the
 * locale.
 */
#include "engine/base/number.h"

#include <charconv>
#include <concepts>

#include "engine/base/text.h"

namespace engine {

namespace {

template <class Number>
std::optional<Number> parse(std::string_view text) {
  text = trimmed(text);
  // from_chars refuses a leading plus, so one is removed. "+-5" keeps its plus and is refused
  // below, instead of being read as -5.
  if (text.starts_with('+') && !text.starts_with("+-")) text.remove_prefix(1);
  // Excludes "inf" and "nan", which from_chars would read.
  if (text.find_first_not_of("-.0123456789") != text.npos) return std::nullopt;

  Number number{};
  std::from_chars_result result;
  const char* end = text.data() + text.size();
  if constexpr (std::floating_point<Number>)
    result = std::from_chars(text.data(), end, number, std::chars_format::fixed);
  else
    result = std::from_chars(text.data(), end, number);
  // The number must reach the end of the text: for an int, "1.5" stops at the point and is
  // refused. Empty text and numbers out of range set `ec`.
  if (result.ec != std::errc() || result.ptr != end) return std::nullopt;
  return number;
}

}  // namespace

std::optional<int> parseInt(std::string_view text) { return parse<int>(text); }
std::optional<std::int64_t> parseLong(std::string_view text) { return parse<std::int64_t>(text); }
std::optional<float> parseFloat(std::string_view text) { return parse<float>(text); }
std::optional<double> parseDouble(std::string_view text) { return parse<double>(text); }

}  // namespace engine
