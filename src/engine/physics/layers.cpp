#include "engine/physics/layers.h"

#include <array>

#include "engine/scene/layers.h"

namespace engine {

namespace {

constexpr std::array<LayerMask, layerCount> allMeet() {
  std::array<LayerMask, layerCount> masks{};
  masks.fill(everyLayer);
  return masks;
}

std::array<LayerMask, layerCount> meets = allMeet();

bool isLayer(int layer) { return layer >= 0 && layer < layerCount; }

}  // namespace

bool layersMeet(int a, int b) { return isLayer(a) && isLayer(b) && (meets[std::size_t(a)] >> b & 1) != 0; }

void setLayersMeet(int a, int b, bool on) {
  if (!isLayer(a) || !isLayer(b)) return;
  const auto set = [on](int of, int with) {
    LayerMask& mask = meets[std::size_t(of)];
    mask = on ? mask | LayerMask(1) << with : mask & ~(LayerMask(1) << with);
  };
  set(a, b);
  set(b, a);
}

void resetLayers() { meets = allMeet(); }

}  // namespace engine
