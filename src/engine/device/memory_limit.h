// What asks for more memory than the program may have is refused, and fails like anything else, instead of slowing down
// the machine until the system ends something.
#pragma once

namespace engine::memory_limit {

void begin();

// While one lives, other programs can be started: they would inherit it.
class Lifted {
 public:
  Lifted();
  ~Lifted();
  Lifted(const Lifted&) = delete;
};

}  // namespace engine::memory_limit
