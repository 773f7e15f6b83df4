#include "engine/scene/layers.h"

#include <algorithm>

#include "engine/base/log.h"

namespace engine {

namespace {

std::vector<std::string> layers;

}  // namespace

void setLayerNames(std::vector<std::string> names) {
  layers = std::move(names);
  layers.resize(layerCount);
}

int layerNamed(std::string_view name) {
  const auto found = std::find(layers.begin(), layers.end(), name);
  return found == layers.end() || name.empty() ? -1 : int(found - layers.begin());
}

std::string layerName(int layer) { return layer >= 0 && layer < int(layers.size()) ? layers[std::size_t(layer)] : ""; }

std::uint32_t layerMask(std::initializer_list<std::string_view> names) {
  std::uint32_t mask = 0;
  for (const std::string_view name : names) {
    const int layer = layerNamed(name);
    if (layer >= 0)
      mask |= 1u << layer;
    else
      logWarning("there is no layer " + std::string(name));
  }
  return mask;
}

}  // namespace engine
