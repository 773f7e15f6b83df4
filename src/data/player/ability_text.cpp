#include "data/player/ability_text.h"

#include <cmath>

#include "core/tables/written.h"

std::string abilityNumber(float value) {
  const float size = std::abs(value);
  return written(value, size < 1 ? "0.##" : size < 10 ? "0.#" : "n0");
}
