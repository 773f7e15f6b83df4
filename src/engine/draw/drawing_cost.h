// What an SVG asks of the library that draws it. That has no limits of its own, and can't be stopped.
#pragma once

#include <string_view>

namespace engine {

// Each grows with the time that it takes, and has its limit in the budget.
struct DrawingCost {
  float letters = 0;
  float points = 0;  // each row of pixels sorts the lines of a shape that cross it: the square of their number
  float dashes = 0;  // the same for the ends of dashes, which are made of the more lines the wider they are
  float paint = 0;   // pixels that each shape may cover

  // What is too much; empty for a drawing that may be drawn.
  std::string_view excess() const;
};

// `pixels` is the size of the picture.
DrawingCost costOf(std::string_view drawing, float pixels);

}  // namespace engine
