// Line breaks of a text, for callers that insert them into it.
#pragma once

#include <string_view>
#include <vector>

namespace engine {

// Returns the offset of each line's first byte if no line may be wider than `width`.
std::vector<std::size_t> lineStarts(std::string_view text, float size, float width);

}  // namespace engine
