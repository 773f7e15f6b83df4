#pragma once

namespace engine {

// Some 8,000 a side. The picture library's offsets overflow at eight times as many.
inline constexpr float mostPixels = 1 << 26;

}  // namespace engine
