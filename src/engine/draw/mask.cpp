#include "engine/draw/mask.h"

#include <algorithm>
#include <array>
#include <cmath>

namespace engine {

namespace {

// Whether at least one neighbour is covered less. Only such rims need to be spread: everything that another pixel would
// reach is reached at least as well from its neighbours.
bool isRim(const Mask& shape, int x, int y) {
  if (x == 0 || y == 0 || x == shape.width - 1 || y == shape.height - 1) return true;
  const std::uint8_t* at = shape.row(y) + x;
  return std::min({at[-1], at[1], at[-shape.width], at[shape.width]}) < *at;
}

constexpr int lanes = 16;

// What a pixel contributes to the coverage of `lanes` pixels near it: its own coverage, plus `more`, minus `less`.
struct Spread {
  std::array<std::uint8_t, lanes> more{}, less;
  Spread() { less.fill(255); }
};

void cover(std::uint8_t* __restrict at, const Spread& spread, std::uint8_t covered) {
  for (std::size_t i = 0; i < lanes; ++i) {
    const int more = std::min(covered + spread.more[i], 255);
    at[i] = std::max(at[i], std::uint8_t(std::max(more - spread.less[i], 0)));
  }
}

}  // namespace

int marginFor(float distance) { return int(std::ceil(distance)); }

Mask grown(const Mask& shape, float distance) {
  const int margin = marginFor(distance), side = 2 * margin + 1;
  const int steps = (side + lanes - 1) / lanes;  // for each row of the surroundings, `lanes` pixels at a time
  const auto spreadTo = [&](int x, int y) {
    return int(std::lround((distance - std::hypot(float(x - margin), float(y - margin))) * 255));
  };
  std::vector<Spread> spread(std::size_t(side * steps));
  for (int y = 0; y < side; ++y)
    for (int x = 0; x < side; ++x) {
      Spread& to = spread[std::size_t(y * steps + x / lanes)];
      to.more[std::size_t(x % lanes)] = std::uint8_t(std::clamp(spreadTo(x, y), 0, 255));
      to.less[std::size_t(x % lanes)] = std::uint8_t(std::clamp(-spreadTo(x, y), 0, 255));
    }
  const int own = spreadTo(margin, margin);

  Mask result(shape.width + 2 * margin, shape.height + 2 * margin);
  const std::size_t size = result.coverage.size();
  result.coverage.resize(size + std::size_t(steps * lanes));  // the last step reaches past the end, without effect
  for (int y = 0; y < shape.height; ++y) {
    for (int x = 0; x < shape.width; ++x) {
      const std::uint8_t covered = shape.row(y)[x];
      if (covered == 0) continue;
      if (!isRim(shape, x, y)) {
        std::uint8_t& to = result.row(y + margin)[x + margin];
        to = std::max(to, std::uint8_t(std::min(own + covered, 255)));
        continue;
      }
      for (int dy = 0; dy < side; ++dy)
        for (int step = 0; step < steps; ++step)
          cover(result.row(y + dy) + x + step * lanes, spread[std::size_t(dy * steps + step)], covered);
    }
  }
  result.coverage.resize(size);
  return result;
}

}  // namespace engine
