// Decodes pictures in a background thread, between their loading and their first use, because a large drawing (SVG)
// takes longer than a frame. A picture that is needed before its turn is decoded at once.
#pragma once

#include <functional>

#include "engine/draw/packed_bitmap.h"

namespace engine {

// While an instance exists, pictures are decoded ahead. Only useful in a window, as other runs draw few of their
// frames.
class DrawingAhead {
 public:
  DrawingAhead();
  ~DrawingAhead();
  DrawingAhead(const DrawingAhead&) = delete;
  DrawingAhead& operator=(const DrawingAhead&) = delete;
};

// Queues `draw` and returns a function that waits for its picture; call that only once. `draw` runs at most once, on
// either thread, and not at all if the returned function is destroyed first.
std::function<PackedBitmap()> drawnAhead(std::function<PackedBitmap()> draw);
// Whether nothing is queued or being drawn. Always false without a DrawingAhead.
bool isAllDrawnAhead();

}  // namespace engine
