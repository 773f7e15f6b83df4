/*
 * Holds the names of the layers and, for each layer, a mask of the layers it meets. A layer's
 * number is its position in the name list and its bit in every mask. Both tables are shared by the
 * whole program and have no lock.
 */
#include "engine/scene/layers.h"

#include <algorithm>
#include <array>

#include "engine/base/log.h"

namespace engine {

namespace {

// Without constinit, the vector could be constructed after another file's initialiser had already
// filled it.
constinit std::vector<std::string> layers;  // set by the game's static initialisers

constexpr std::array<LayerMask, layerCount> allMeet() {
  std::array<LayerMask, layerCount> masks{};
  masks.fill(everyLayer);
  return masks;
}
std::array<LayerMask, layerCount> meets = allMeet();

}  // namespace

void setLayerNames(std::vector<std::string> names) {
  layers = std::move(names);
  // Pads with empty names, or drops those beyond layerCount.
  layers.resize(layerCount);
}

int layerNamed(std::string_view name) {
  const auto found = std::find(layers.begin(), layers.end(), name);
  // Unnamed layers hold empty strings, so an empty name would otherwise find the first of them.
  return found == layers.end() || name.empty() ? -1 : int(found - layers.begin());
}

std::string layerName(int layer) { return layer >= 0 && layer < int(layers.size()) ? layers[std::size_t(layer)] : ""; }

LayerMask layerMask(std::initializer_list<std::string_view> names) {
  LayerMask mask = 0;
  for (const std::string_view name : names) {
    const int layer = layerNamed(name);
    if (layer >= 0)
      mask |= LayerMask(1) << layer;
    else
      logWarning("there is no layer " + std::string(name));
  }
  return mask;
}

bool layersMeet(int a, int b) { return isIn(everyLayer, a) && isIn(meets[std::size_t(a)], b); }

// Keeps the table symmetric: (2, 5, false) clears bit 5 in the mask of 2 and bit 2 in that of 5.
void setLayersMeet(int a, int b, bool on) {
  if (!isIn(everyLayer, a) || !isIn(everyLayer, b)) return;
  const auto set = [on](int of, int with) {
    LayerMask& mask = meets[std::size_t(of)];
    mask = on ? mask | LayerMask(1) << with : mask & ~(LayerMask(1) << with);
  };
  set(a, b);
  set(b, a);
}

void resetLayersMeet() { meets = allMeet(); }

}  // namespace engine
