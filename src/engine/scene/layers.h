// Layers by name. An object is on one; cameras draw sets of them, and collisions are on or off between two.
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
// One bit a layer.
std::uint32_t layerMask(std::initializer_list<std::string_view> names);

}  // namespace engine
