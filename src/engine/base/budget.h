// What may be asked of the client by what comes from outside: replies, packages and whatever lies in them. A few
// hundred bytes can ask for gigabytes or hours, so not only sizes count. What goes beyond is refused, by name in the
// log. What we ship stays far below (tests/engine/budget_test.cpp).
#pragma once

#include <cstddef>
#include <cstdint>

namespace engine::budget {

// All that the client takes for itself, in bytes (engine/device/memory_limit.h).
inline constexpr std::size_t memory = 3ull << 30;

// A reply, as it travels and unpacked. The longest are some 100 KB.
inline constexpr std::size_t reply = 16 << 20;
// A package as it travels, and all of its files unpacked; one of these files. Music is the largest there is.
inline constexpr std::size_t package = 256 << 20, file = 32 << 20;
inline constexpr std::size_t filesOfAPackage = 20'000;
// Of all packages on the disk. When there are more, the next start clears them away.
inline constexpr std::uint64_t packages = 3ull << 30;
// A table or the players' texts, whose rows take up to a kilobyte each once they are read.
inline constexpr std::size_t table = 4 << 20, rows = 20'000;

// Each value of a JSON text takes some 100 bytes when it is parsed, even one of two letters, and what a list of them is
// read into can take ten times that. Nesting costs stack.
inline constexpr int jsonValues = 200'000, jsonDepth = 128;

// Assets that are read because the one before uses them. Ours come to eight.
inline constexpr int assetDepth = 32;

// Of a picture: as many as a camera takes. Ours have 4 million at most. Cutting out a paper figure takes longer.
inline constexpr float pixels = 26'000'000, pixelsOfAFigure = 16'000'000;
// Of its longer side. Places within a picture are counted in 32 bits, half of them for parts of a pixel.
inline constexpr float side = 16'384;
// Of all pictures that are kept, in bytes, packed as they are (engine/draw/packed_bitmap.h). Ours take 40 MB together.
inline constexpr std::size_t keptPictures = 1 << 29;
// Of all pictures in the size in which the interface shows them, in bytes, and as much again from before. A window of
// 3840 by 2160 shows some 40 MB, the largest one four times as much.
inline constexpr std::size_t shownPictures = 1 << 29;
// Of all pictures that stand in the world, in bytes, unpacked. A battle has 64 MB.
inline constexpr std::size_t worldPictures = 1 << 29;
// What a process may take that opens pictures and sounds (engine/opener/opener.h): bytes beside those that it shares
// with the client, and these.
inline constexpr std::size_t openingMemory = 1 << 29, sharedMemory = 1 << 27;
// Of the processor, for one picture, which a frame may wait for, and for one sound, which none does. Our heaviest
// picture takes a twentieth of it, and a camera's largest photo half.
inline constexpr double secondsForAPicture = 3, secondsForASound = 6;
// For all of a server's pictures, with what the client does to them. Ours take 3 s, each shown once. As time goes by a
// share of it is added again. When nothing is left, the client leaves, before a frame takes so long that it ends.
inline constexpr double secondsForAServer = 15, shareForAServer = 0.02;
// Of the processor, for all that one process ever opens. The client ends it long before, unless it works unasked.
inline constexpr int secondsOfAProcess = 300;

// Waves or sections of a battle's map, each of which has a place in a list and on the screen. The defence has 280.
inline constexpr int waves = 2000;

// So many bytes of a text are shown, each of which takes a hundred times the room by then. The longest are letters to
// the support, with 30 KB.
inline constexpr std::size_t text = 1 << 18;
// The height of letters, in interface units. Texts that don't fit try one size after the other.
inline constexpr float letters = 600;

// A sound's length. Decoded, ten minutes take 77 MB.
inline constexpr double soundSeconds = 600;
// Of all sounds that are decoded and kept. Ours take 1,000 s together.
inline constexpr double soundsSeconds = 5000;

}  // namespace engine::budget
