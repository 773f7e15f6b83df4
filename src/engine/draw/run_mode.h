#pragma once

namespace engine {

enum class RunMode {
  Window,     // paced at the target frame rate
  Offscreen,  // the same pictures, drawn into memory
  Headless,   // nothing is drawn; everything else works as if it were
};

}  // namespace engine
