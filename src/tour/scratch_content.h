// For the tour, tests and measurements: while it lives, the editors work on copies of their files.
#pragma once

#include "engine/base/files.h"

class ScratchContent {
 public:
  ScratchContent();  // also loads the content's folders as packages, as --scene does
  ~ScratchContent();
  ScratchContent(const ScratchContent&) = delete;

 private:
  const engine::Path original_, copy_;
};
