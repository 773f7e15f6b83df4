#include "data/player/ability_text.h"

#include <cmath>

#include "engine/base/format.h"

std::string abilityNumber(float value) {
  const float size = std::abs(value);
  return engine::toText(value, size < 1 ? "0.##" : size < 10 ? "0.#" : "0");
}
