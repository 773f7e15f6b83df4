#include "engine/draw/mask.h"

#include <algorithm>
#include <cmath>

namespace engine {

namespace {

// Only the rim of a shape reaches beyond it, and what is inside is copied, so the rim alone is worth spreading.
bool isRim(const Mask& shape, int x, int y) {
  if (x == 0 || y == 0 || x == shape.width - 1 || y == shape.height - 1) return true;
  const std::uint8_t* at = shape.row(y) + x;
  return (*at & at[-1] & at[1] & at[-shape.width] & at[shape.width]) != 255;
}

}  // namespace

int marginFor(float distance) { return int(std::ceil(distance)); }

Mask grown(const Mask& shape, float distance) {
  const int margin = marginFor(distance);
  const int side = 2 * margin + 1;

  // Coverage that a full pixel spreads to its surroundings. A partly covered one reaches less far by what it lacks.
  std::vector<std::int16_t> spread(std::size_t(side * side));
  for (int y = 0; y < side; ++y)
    for (int x = 0; x < side; ++x)
      spread[std::size_t(y * side + x)] =
          std::int16_t(std::lround((distance - std::hypot(float(x - margin), float(y - margin))) * 255));

  Mask result(shape.width + 2 * margin, shape.height + 2 * margin);
  for (int y = 0; y < shape.height; ++y) {
    for (int x = 0; x < shape.width; ++x) {
      const int covered = shape.row(y)[x];
      if (covered == 0) continue;
      if (!isRim(shape, x, y)) {
        result.row(y + margin)[x + margin] = 255;
        continue;
      }
      for (int dy = 0; dy < side; ++dy) {
        std::uint8_t* to = result.row(y + dy) + x;
        const std::int16_t* from = &spread[std::size_t(dy * side)];
        for (int dx = 0; dx < side; ++dx)
          to[dx] = std::uint8_t(std::max(int(to[dx]), std::clamp(from[dx] + covered, 0, 255)));
      }
    }
  }
  return result;
}

}  // namespace engine
