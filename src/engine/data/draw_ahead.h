// Turning a large drawing into pixels takes longer than a frame. So a thread of its own can do it between the loading
// of a sprite and its first showing; what it hasn't come to by then is drawn on the spot.
#pragma once

#include <functional>

#include "engine/draw/packed_bitmap.h"

namespace engine {

// While there is one, as in a window. Runs that draw only a few of their frames would gain nothing.
class DrawingAhead {
 public:
  DrawingAhead();
  ~DrawingAhead();
  DrawingAhead(const DrawingAhead&) = delete;
  DrawingAhead& operator=(const DrawingAhead&) = delete;
};

// `draw` runs at most once, on either thread, and not at all when the result has been dropped before. The result gives
// the picture, once.
std::function<PackedBitmap()> drawnAhead(std::function<PackedBitmap()> draw);
// Whether all is done that was handed over so far. Never where nothing is drawn ahead.
bool isAllDrawnAhead();

}  // namespace engine
