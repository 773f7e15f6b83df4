// Where a text breaks, for those who write it with its line ends.
#pragma once

#include <string_view>
#include <vector>

namespace engine {

// The offset of each line's first byte when none may be wider than that.
std::vector<std::size_t> lineStarts(std::string_view text, float size, float width);

}  // namespace engine
