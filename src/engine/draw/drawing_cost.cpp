#include "engine/draw/drawing_cost.h"

#include "engine/base/budget.h"

#include <algorithm>
#include <charconv>
#include <cmath>
#include <iterator>
#include <limits>
#include <vector>

namespace engine {

namespace {

constexpr float endless = std::numeric_limits<float>::infinity();
constexpr std::string_view space = " \t\n\v\f\r";
constexpr std::string_view shapeNames[] = {"path", "rect", "circle", "ellipse", "line", "polyline", "polygon"};

// So many times its own length from the corner a dash still moves on from there. A float could tell 16 times that.
constexpr float farthestDash = 1 << 20;

// "#3E7777" isn't 3 with very many zeros, as long as it is all that its attribute says.
std::size_t lengthOfColor(std::string_view text) {
  const std::size_t end = text.find_first_not_of("0123456789ABCDEFabcdef", 2);
  return text.starts_with("\"#") && end != text.npos && text[end] == '"' ? end : 0;
}

// All numbers in a text, whatever they mean. One that a float can't hold counts as endless.
std::vector<float> numbersIn(std::string_view text) {
  std::vector<float> numbers;
  for (std::size_t at = 0; (at = text.find_first_of("0123456789.\"", at)) < text.size();) {
    float number = 0;
    const char* const begin = text.data() + at;
    const auto [end, error] = std::from_chars(begin, text.data() + text.size(), number);
    if (text[at] == '"' || error == std::errc::invalid_argument) {
      at += std::max<std::size_t>(lengthOfColor(text.substr(at)), 1);
      continue;
    }
    if (error != std::errc()) number = endless;
    numbers.push_back(at > 0 && text[at - 1] == '-' ? -number : number);
    at += std::size_t(end - begin);
  }
  return numbers;
}

// How many times larger or smaller it makes a length, whichever is more.
float stretch(std::string_view kind, const std::vector<float>& by) {
  const auto value = [&by](std::size_t i, float missing) { return i < by.size() ? by[i] : missing; };
  float a = 1, b = 0, c = 0, d = 1;
  if (kind == "scale") {
    a = value(0, 1);
    d = value(1, a);
  } else if (kind == "matrix") {
    a = value(0, 1), b = value(1, 0), c = value(2, 0), d = value(3, 1);
  } else {
    c = std::tan(value(0, 0) * 0.0174533f);
  }
  const float sum = a * a + b * b + c * c + d * d, area = std::abs(a * d - b * c);
  const float longest = std::sqrt((sum + std::sqrt(std::max(sum * sum - 4 * area * area, 0.f))) / 2);
  return std::max({longest, longest / area, 1.f});
}

// Of everything in the tag that changes sizes, one after the other.
float stretchOf(std::string_view tag) {
  float all = 1;
  for (const std::string_view kind : {"scale", "matrix", "skewX", "skewY"})
    for (std::size_t at = tag.find(kind); at != tag.npos; at = tag.find(kind, at + 1))
      all *= stretch(kind, numbersIn(tag.substr(at, tag.find(')', at) - at)));
  return all;
}

// What a tag says of this property, as an attribute or among its styles. Whatever can't be told apart is part of it.
std::vector<float> valuesOf(std::string_view tag, std::string_view property) {
  std::vector<float> all;
  for (std::size_t at = tag.find(property); at != tag.npos; at = tag.find(property, at)) {
    at += property.size();
    const std::size_t begin = tag.find_first_of("\"':", at);
    if (begin == tag.npos) break;
    const std::string_view end = tag[begin] == '"' ? "\"" : tag[begin] == '\'' ? "'" : ";";
    std::ranges::copy(numbersIn(tag.substr(begin + 1, tag.find_first_of(end, begin + 1) - begin - 1)),
                      std::back_inserter(all));
  }
  return all;
}

float shortestDash(std::string_view tag) {
  float shortest = endless;
  for (const float length : valuesOf(tag, "stroke-dasharray"))
    if (length != 0) shortest = std::min(shortest, std::isinf(length) ? 0 : std::abs(length));
  return shortest;
}

}  // namespace

std::string_view DrawingCost::excess() const {
  if (letters > float(budget::drawing)) return "the drawing is too long";
  if (!(points <= budget::drawingPoints)) return "its shapes have too many points";
  if (!(dashes <= budget::drawingDashes)) return "its dashes are too short";
  if (!(paint <= budget::drawingPaint)) return "it has too many shapes for its size";
  return {};
}

DrawingCost costOf(std::string_view drawing, float pixels) {
  DrawingCost cost{.letters = float(drawing.size())};
  if (!cost.excess().empty()) return cost;

  std::vector<float> dashes;  // of each tag
  float reach = 0, scaling = 1, width = 1, shortest = endless, inherited = endless;
  // The library splits it in the same way, also where that isn't quite XML.
  for (std::size_t begin = drawing.find('<'); begin < drawing.size();) {
    const std::size_t end = std::min(drawing.find('>', begin), drawing.size());
    std::string_view tag = drawing.substr(begin + 1, end - begin - 1);
    begin = drawing.find('<', end);
    tag.remove_prefix(std::min(tag.find_first_not_of(space), tag.size()));
    const std::string_view name = tag.substr(0, tag.find_first_of(space));
    const bool isShape = std::ranges::count(shapeNames, name) > 0;
    if (name == "style") cost.points = endless;  // a few letters of it are copied for each shape

    const std::vector<float> numbers = numbersIn(tag);
    float sum = 0;
    for (const float number : numbers) sum += std::abs(number);
    reach += sum;
    scaling *= stretchOf(tag);
    for (const float wide : valuesOf(tag, "stroke-width")) width = std::max(width, std::abs(wide));
    // What isn't a shape hands its dashes on to those behind it.
    const float dash = std::min(shortestDash(tag), inherited);
    if (!isShape) inherited = dash;
    shortest = std::min(shortest, dash);
    if (isShape) {
      cost.points += float(numbers.size() * numbers.size());
      cost.paint += pixels;
      if (dash < endless) dashes.push_back(sum / (2 * dash));
    }
  }
  for (const float count : dashes) cost.dashes += count * count * std::sqrt(width * scaling);
  if (shortest < endless && !(reach * scaling * scaling / shortest < farthestDash)) cost.dashes = endless;
  return cost;
}

}  // namespace engine
