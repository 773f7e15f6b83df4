// Layers. Each object is on one. Cameras draw sets of layers, physics queries search sets, and collisions can be
// switched off between two layers.
#pragma once

#include <cstdint>
#include <initializer_list>
#include <string>
#include <string_view>
#include <vector>

namespace engine {

inline constexpr int layerCount = 32;

// Entry i is the name of layer i; empty for layers without a name.
void setLayerNames(std::vector<std::string> names);
int layerNamed(std::string_view name);  // -1 if there is none
std::string layerName(int layer);

// A set of layers, one bit each. Invalid layer numbers are in no set.
using LayerMask = std::uint32_t;
inline constexpr LayerMask everyLayer = ~LayerMask(0);
inline bool isIn(LayerMask mask, int layer) { return layer >= 0 && layer < layerCount && (mask >> layer & 1) != 0; }
LayerMask layerMask(std::initializer_list<std::string_view> names);

// The layers that physics queries search by default.
inline constexpr int ignoreRaycastLayer = 2;
inline constexpr LayerMask queryLayers = everyLayer & ~(LayerMask(1) << ignoreRaycastLayer);

// Whether objects of two layers collide. By default all do.
bool layersMeet(int a, int b);
void setLayersMeet(int a, int b, bool on);
void resetLayersMeet();

}  // namespace engine
