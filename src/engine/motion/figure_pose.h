// How far a paper figure is from its pose at rest: the sum of its gestures at one moment.
#pragma once

#include "engine/base/math.h"
#include "engine/motion/clip.h"

namespace engine {

struct FigurePose {
  Vec2 offset{0};      // ahead and up, in heights of the figure
  float tilt = 0;      // degrees about its feet, forward
  float lean = 0;      // degrees away from the viewer; 90 lies flat
  float fold = 0;      // degrees by which the upper half folds over backward
  Vec2 stretch{1, 1};  // of width and height; a negative width mirrors the figure
  float flash = 0;     // 1 is white
  float fade = 0;      // 1 is invisible

  // Adds another pose, multiplied by `weight`.
  void add(const FigurePose& other, float weight = 1);
};

// Returns the sum of the motion's gestures at `time`.
FigurePose poseAt(const Motion& motion, float time);

}  // namespace engine
