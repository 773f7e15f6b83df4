// Layers. An object is on one; cameras draw sets of them, queries look at sets, and collisions are on or off between
// two.
#pragma once

#include <cstdint>
#include <initializer_list>
#include <string>
#include <string_view>
#include <vector>

namespace engine {

inline constexpr int layerCount = 32;

// Entry i names layer i; an empty one has no name.
void setLayerNames(std::vector<std::string> names);
int layerNamed(std::string_view name);  // -1 when there is none
std::string layerName(int layer);

// A set of layers, one bit each. A number that is no layer is in none.
using LayerMask = std::uint32_t;
inline constexpr LayerMask everyLayer = ~LayerMask(0);
inline bool isIn(LayerMask mask, int layer) { return layer >= 0 && layer < layerCount && (mask >> layer & 1) != 0; }
LayerMask layerMask(std::initializer_list<std::string_view> names);

// What physics queries look at unless told otherwise.
inline constexpr int ignoreRaycastLayer = 2;
inline constexpr LayerMask queryLayers = everyLayer & ~(LayerMask(1) << ignoreRaycastLayer);

// Which objects touch: a switch for each pair of layers. All begin switched on.
bool layersMeet(int a, int b);
void setLayersMeet(int a, int b, bool on);
void resetLayersMeet();

}  // namespace engine
