// The order in which lists show names.
#pragma once

#include <string_view>

namespace engine {

// Sorts as a dictionary does: case and accents only decide between names that are otherwise the same.
bool sortsBefore(std::string_view a, std::string_view b);

}  // namespace engine
