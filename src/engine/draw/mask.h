// How much of each pixel a shape covers: 0 for nothing, 255 for all. Rows count from the top.
#pragma once

#include <cstdint>
#include <vector>

namespace engine {

struct Mask {
  int width = 0, height = 0;
  std::vector<std::uint8_t> coverage;

  Mask() = default;
  Mask(int columns, int rows) : width(columns), height(rows), coverage(std::size_t(columns) * std::size_t(rows)) {}
  std::uint8_t* row(int y) { return coverage.data() + std::ptrdiff_t(y) * width; }
  const std::uint8_t* row(int y) const { return coverage.data() + std::ptrdiff_t(y) * width; }
};

// How many pixels `grown` adds on every side.
int marginFor(float distance);
// Returns the shape with everything within `distance` pixels of it, for outlines and paper edges. Its edge is smooth.
Mask grown(const Mask& shape, float distance);

}  // namespace engine
