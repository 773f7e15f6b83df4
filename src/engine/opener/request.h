// What the client and a process that opens its files say to each other (src/opener). A file, and then what it holds,
// lie in memory that both share; these go over a line between them.
#pragma once

#include <cstdint>

namespace engine::opener {

// The process finds them open when it begins. Nobody reads from the last one: when its other end closes, as it does
// with the client, the system ends the process.
inline constexpr int itsLine = 0, itsMemory = 1, itsLife = 2;

struct Request {
  enum Kind : std::uint32_t { Picture, Sound } kind;
  std::uint32_t bytes;                 // of the file
  std::int32_t width = 0, height = 0;  // that a drawing shall fit into
};

// The first comes unasked, once the process is ready.
struct Reply {
  std::uint32_t bytes = 0;             // of samples
  std::int32_t width = 0, height = 0;  // of a picture
  char problem[116] = "";              // what is wrong with the file, if anything
};

}  // namespace engine::opener
