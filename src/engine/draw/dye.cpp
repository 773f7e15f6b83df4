#include "engine/draw/dye.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <optional>

namespace engine {

namespace {

constexpr float leastSaturation = 0.2f;
constexpr int warmFrom = 13, warmTo = 55;  // degrees of hue that are never dyed: skin, wood and gold
constexpr int tolerance = 14;              // degrees of hue to both sides of the cloth's

float brightness(Color color) { return std::max({color.r, color.g, color.b}); }

// Returns the hue in degrees; nullopt for colours that are never dyed: transparent, grey, nearly black and warm ones.
std::optional<int> clothHue(Color color) {
  const float most = brightness(color), span = most - std::min({color.r, color.g, color.b});
  if (color.a < 0.5f || most < 0.25f || span < leastSaturation * most) return {};
  const float sixths = most == color.r   ? (color.g - color.b) / span
                       : most == color.g ? (color.b - color.r) / span + 2
                                         : (color.r - color.g) / span + 4;
  const int hue = int(sixths * 60 + 360) % 360;
  return warmFrom <= hue && hue <= warmTo ? std::nullopt : std::optional(hue);
}

bool isNear(int hue, int other) { return std::abs((hue - other + 540) % 360 - 180) <= tolerance; }

struct Cloth {
  int hue;
  float brightness;  // average of the pixels of that hue
};

Cloth clothOf(const Bitmap& figure) {
  std::array<int, 360> areas{};
  std::array<float, 360> brightnesses{};
  for (const Pixel pixel : figure.pixels()) {
    const Color color = toColor(pixel);
    if (const std::optional<int> hue = clothHue(color)) {
      ++areas[std::size_t(*hue)];
      brightnesses[std::size_t(*hue)] += brightness(color);
    }
  }
  const auto hue = std::size_t(std::ranges::max_element(areas) - areas.begin());
  return {int(hue), areas[hue] > 0 ? brightnesses[hue] / float(areas[hue]) : 1};
}

}  // namespace

Bitmap dyed(const Bitmap& figure, Color dye) {
  const Cloth cloth = clothOf(figure);
  Bitmap result = figure;
  for (Pixel& pixel : result.edit()) {
    const Color old = toColor(pixel);
    const std::optional<int> hue = clothHue(old);
    if (!hue || !isNear(*hue, cloth.hue)) continue;
    const float shade = brightness(old) / cloth.brightness;
    const auto mixed = [&](float from, float to) { return std::lerp(from, clamp01(to * shade), dye.a); };
    pixel = toPixel({mixed(old.r, dye.r), mixed(old.g, dye.g), mixed(old.b, dye.b), old.a});
  }
  return result;
}

}  // namespace engine
