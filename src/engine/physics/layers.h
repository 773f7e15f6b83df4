// Which objects meet: a switch for each pair of layers. All begin switched on.
#pragma once

#include <cstdint>

namespace engine {

using LayerMask = std::uint32_t;  // one bit a layer

inline constexpr int ignoreRaycastLayer = 2;
inline constexpr LayerMask everyLayer = ~LayerMask(0);
// What queries look at unless told otherwise.
inline constexpr LayerMask queryLayers = everyLayer & ~(LayerMask(1) << ignoreRaycastLayer);

// A number that is no layer meets nothing.
bool layersMeet(int a, int b);
void setLayersMeet(int a, int b, bool on);
void resetLayers();

}  // namespace engine
