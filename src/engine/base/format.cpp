/*
 * Turns numbers, dates and texts into text by a form, and fills the places of a pattern with the
 * results. The type held by an argument picks the overload of write. Apart from hexadecimal and
 * plain integers, finite numbers become decimal digits with a position of the point; the form
 * becomes a set of limits, by which one function rounds, pads and groups the digits. Date parts
 * take the same path to get their leading zeros.
 */
#include "engine/base/format.h"

#include <algorithm>
#include <cctype>
#include <charconv>
#include <cmath>
#include <limits>

#include "engine/base/number.h"

namespace engine {

namespace {

// The most digits that a form may request, so that a text from an untrusted server can't fill the memory.
constexpr int mostDigits = 99;

[[noreturn]] void unknownForm(std::string_view form) {
  throw FormatError("unknown form \"" + std::string(form) + "\"");
}

// A number in decimal: its digits, and how many of them are before the decimal point (if negative: as many zeros follow
// the point). Rounding works on these digits, so that 1.005 becomes 1.01 although the float is slightly less.
struct Decimal {
  bool negative;
  std::string digits;
  int point;

  // The sign is cut from the text instead of negating the value, as the smallest int64 has no
  // positive counterpart. 1234 gives the digits "1234" and the point 4.
  explicit Decimal(std::int64_t value) : negative(value < 0), digits(std::to_string(value)) {
    if (negative) digits.erase(0, 1);
    point = int(digits.size());
  }

  template <std::floating_point T>
  explicit Decimal(T value) : negative(std::signbit(value)) {
    char text[64];
    const char* end = std::to_chars(text, text + sizeof text, std::abs(value), std::chars_format::scientific).ptr;
    const std::string_view shortest(text, end);  // as "1.25e+02", with the fewest digits that identify the value
    const std::size_t exponent = shortest.find('e');
    digits = shortest.substr(0, exponent);
    std::erase(digits, '.');
    // Scientific notation has one digit before the point, hence the 1: 125 is "1.25e+02", so
    // digits "125" and point 3; 0.05 is "5e-02", so digits "5" and point -1.
    point = parseInt(shortest.substr(exponent + 1)).value() + 1;
  }

  // Rounds to the first `count` digits, half up.
  void keep(int count) {
    if (count >= int(digits.size())) return;
    const bool up = count >= 0 && digits[std::size_t(count)] >= '5';
    digits.resize(std::size_t(std::max(count, 0)));
    if (!up) return;
    while (digits.ends_with('9')) digits.pop_back();
    // If only nines were kept, the carry makes a 1 one place higher: 9.96 to one decimal keeps
    // "99", which becomes "1" with the point at 2, so 10.
    if (digits.empty()) {
      digits = '1';
      ++point;
    } else {
      ++digits.back();
    }
  }
};

struct NumberForm {
  int leastWhole = 1;
  int leastDecimals = 0, mostDecimals = 0;
  bool grouped = false;
  bool percent = false;
};

// The form must not be empty. "#,##0.0#" gives at least one whole digit, one to two decimals and
// grouping.
NumberForm readForm(std::string_view form) {
  const std::optional<int> count = parseInt(form.substr(1));
  // An empty count compares as less than any number, so forms without one pass this check.
  if (count > mostDigits) unknownForm(form);
  if (count && (form[0] == 'N' || form[0] == 'n')) return {1, *count, *count, true, false};
  if (count && form[0] == 'D') return {std::max(*count, 1), 0, 0, false, false};

  const bool percent = form.ends_with('%');
  const std::string_view places = form.substr(0, form.size() - percent);
  const std::string_view whole = places.substr(0, places.find('.'));
  const std::string_view decimals = whole.size() < places.size() ? places.substr(whole.size() + 1) : "";
  if (whole.find_first_not_of("#0,") != whole.npos || decimals.find_first_not_of("#0") != decimals.npos ||
      places.empty())
    unknownForm(form);
  return {int(std::ranges::count(whole, '0')), int(std::ranges::count(decimals, '0')), int(decimals.size()),
          whole.find(',') != whole.npos, percent};
}

std::string write(Decimal number, const NumberForm& form) {
  // Percent moves the point before rounding: 0.256 in "0%" gets the point 2 instead of 0 and
  // becomes "26%".
  if (form.percent) number.point += 2;
  number.keep(number.point + form.mostDecimals);

  const int point = number.point, size = int(number.digits.size());
  std::string whole = number.digits.substr(0, std::size_t(std::clamp(point, 0, size)));
  std::string decimals = std::string(std::size_t(std::max(-point, 0)), '0') + number.digits.substr(whole.size());
  whole.append(std::size_t(std::max(point - size, 0)), '0');
  // Outer zeros are removed first, so that the form alone decides how many appear.
  whole.erase(0, whole.find_first_not_of('0'));
  decimals.erase(decimals.find_last_not_of('0') + 1);
  // Tested after rounding, so that -0.004 in "0.00" gives "0.00" without a sign.
  const bool zero = whole.empty() && decimals.empty();

  whole.insert(0, std::size_t(std::max(form.leastWhole - int(whole.size()), 0)), '0');
  decimals.append(std::size_t(std::max(form.leastDecimals - int(decimals.size()), 0)), '0');
  // Commas go in from the right, so the positions further left stay valid: 1234567 gets them at 4
  // and then at 1.
  if (form.grouped)
    for (int i = int(whole.size()) - 3; i > 0; i -= 3) whole.insert(std::size_t(i), 1, ',');
  return (number.negative && !zero ? "-" : "") + whole + (decimals.empty() ? "" : "." + decimals) +
         (form.percent ? "%" : "");
}

std::string write(std::int64_t value, std::string_view form) {
  if (form.empty()) return std::to_string(value);
  if (form != "X") return write(Decimal(value), readForm(form));
  char text[20];
  std::string digits(text, std::to_chars(text, text + sizeof text, value, 16).ptr);
  std::ranges::transform(digits, digits.begin(), [](char c) { return c >= 'a' ? char(c - 'a' + 'A') : c; });
  return digits;
}

template <std::floating_point T>
std::string write(T value, std::string_view form) {
  // These have no digits or exponent, which Decimal needs.
  if (std::isnan(value)) return "NaN";
  if (std::isinf(value)) return value < 0 ? "-Infinity" : "Infinity";
  if (!form.empty()) return write(Decimal(value), readForm(form));
  Decimal number(value);
  number.keep(std::numeric_limits<T>::digits10 + std::same_as<T, float>);  // 7 for float, 15 for double
  // The digits are limited already, and 400 decimals are enough for even the smallest double, so
  // nothing more is cut off.
  return write(std::move(number), {.mostDecimals = 400});
}

std::string write(Date date, std::string_view form) {
  if (form.empty()) return write(date, "yyyy-MM-dd HH:mm:ss");
  if (form == "u") return write(date.toUtc(), "") + "Z";

  const Date::Parts parts = date.parts();
  // The 12-hour clock has no 0: hour 0 gives 12, and hour 13 gives 1.
  const std::pair<std::string_view, int> numbers[] = {
      {"yyyy", parts.year}, {"yy", parts.year % 100},           {"MM", parts.month},  {"dd", parts.day},
      {"HH", parts.hour},   {"hh", (parts.hour + 11) % 12 + 1}, {"mm", parts.minute}, {"ss", parts.second},
  };
  std::string text;
  // Splits the form into runs of one character. A run's length is also the least number of digits,
  // so March under "MM" is "03". Letters that match no entry, such as "MMM", throw.
  for (std::string_view rest = form; !rest.empty();) {
    const std::size_t length = std::min(rest.find_first_not_of(rest[0]), rest.size());
    const std::string_view piece = rest.substr(0, length);
    rest.remove_prefix(length);
    const auto number = std::ranges::find(numbers, piece, &std::pair<std::string_view, int>::first);
    if (number != std::end(numbers))
      text += write(Decimal(std::int64_t(number->second)), {.leastWhole = int(length)});
    else if (piece == "tt")
      text += parts.hour < 12 ? "AM" : "PM";
    else if (std::isalpha(static_cast<unsigned char>(piece[0])))
      unknownForm(form);
    else
      text += piece;
  }
  return text;
}

std::string write(std::string_view text, std::string_view) { return std::string(text); }

}  // namespace

std::string toText(const FormatArgument& value, std::string_view form) {
  return std::visit([&](const auto& v) { return write(v, form); }, value.value());
}

std::string formatAll(std::string_view pattern, std::span<const FormatArgument> arguments) {
  const auto fail = [&](const char* what) { throw FormatError(what + (" in \"" + std::string(pattern)) + "\""); };
  std::string text;
  for (std::string_view rest = pattern; !rest.empty();) {
    const std::size_t brace = std::min(rest.find_first_of("{}"), rest.size());
    text += rest.substr(0, brace);
    rest.remove_prefix(brace);
    if (rest.empty()) break;
    if (rest.starts_with("{{") || rest.starts_with("}}")) {
      text += rest[0];
      rest.remove_prefix(2);
      continue;
    }
    const std::size_t end = rest.find('}');
    if (rest[0] == '}' || end == rest.npos) fail("a single brace");
    const std::string_view place = rest.substr(1, end - 1);
    rest.remove_prefix(end + 1);

    // Only the first colon separates, so "{0:HH:mm}" has the form "HH:mm".
    const std::size_t colon = std::min(place.find(':'), place.size());
    const std::optional<int> index = parseInt(place.substr(0, colon));
    if (!index || *index < 0) fail("a place without a number");
    if (std::size_t(*index) >= arguments.size()) fail("a place without an argument");
    text += toText(arguments[std::size_t(*index)], colon < place.size() ? place.substr(colon + 1) : "");
  }
  return text;
}

}  // namespace engine
