// Effects for the whole picture of the world. The interface is drawn after them.
#pragma once

#include "engine/draw/bitmap.h"

#include <vector>

namespace engine {

struct ScreenFilter {
  enum class Kind {
    tint,       // toward `color`
    vignette,   // the corners fade to `color`
    smear,      // blurs sideways, as in fast scrolling
    chromatic,  // shifts red and blue sideways, in opposite directions
    twirl,      // swirls the picture about its middle
    rain,       // streaks of `color`, moving with `time`
    hexagons,   // a honeycomb of lines in `color`, more opaque toward the rim
    inkLines,   // outlines darken
  };
  Kind kind = Kind::tint;
  float strength = 1;  // 0..1
  Color color{1, 1, 1, 1};
  double time = 0;  // in seconds; a float would lose its precision within days
};

class ScreenFilters {
 public:
  void apply(const ScreenFilter& filter, Bitmap& picture);

 private:
  Bitmap before_;
  std::vector<Pixel> spare_;
};

}  // namespace engine
