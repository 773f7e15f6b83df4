// Maximum sizes of data from a server: replies, packages, tables, texts and maps. Larger data is refused and logged.
// Our own content stays far below (tests/engine/budget_test.cpp).
#pragma once

#include <cstddef>
#include <cstdint>

namespace engine::budget {

// A reply, both as sent and unpacked, in bytes. The longest are some 100 KB.
inline constexpr std::size_t reply = 16 << 20;
// A package as sent, and the sum of its unpacked files, in bytes.
inline constexpr std::size_t package = 256 << 20;
// All packages in the cache, in bytes. If they exceed this, the next start clears the cache.
inline constexpr std::uint64_t packages = 3ull << 30;
// A table, text or map, in bytes.
inline constexpr std::size_t table = 4 << 20;

// Maximum number of values in a JSON text, and how deeply they are nested. A parsed value takes some 100 bytes, even if
// its text has only two, and nesting takes stack.
inline constexpr int jsonValues = 200'000;
inline constexpr std::size_t jsonDepth = 128;

// Maximum number of waves or sections of a battle's map, as each takes an entry in a list and space on the screen. The
// defence has 280.
inline constexpr int waves = 2000;

}  // namespace engine::budget
