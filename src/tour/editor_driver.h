// Drives the editors, for the tour, tests and benches.
#pragma once

#include "engine/base/files.h"

// Presses a point of the ground. The press takes effect in the next frame, its release in the one after.
void pressGround(float x, float z);

// While an instance exists, the editors work on copies of their files.
class ScratchContent {
 public:
  ScratchContent();  // also loads the content's folders as packages, as --scene does
  ~ScratchContent();
  ScratchContent(const ScratchContent&) = delete;

 private:
  const engine::Path original_, copy_;
};
