// For files that must not be lost over one bad entry.
#pragma once

#include <string_view>

#include "engine/base/fields.h"

namespace engine {

// Reads what can be read. Of a list or map the entries that hold something wrong are left out, any other field keeps
// its value, and bytes that are no UTF-8 become the replacement character. What is no JSON at all changes nothing.
void rescueJson(std::string_view text, const Type& type, void* value);

}  // namespace engine
