// How a paper figure stands away from its rest: what its gestures add up to at one moment.
#pragma once

#include "engine/base/math.h"
#include "engine/motion/clip.h"

namespace engine {

struct FigurePose {
  Vec2 offset{0};      // ahead and up, in heights of the figure
  float tilt = 0;      // degrees about its feet, forward
  float turn = 0;      // degrees about its upright axis
  Vec2 stretch{1, 1};  // of width and height
  float flash = 0;     // 1 is white
  float fold = 0;      // 1 is folded flat onto the ground
  float fade = 0;      // 1 is invisible

  // Another pose on top, by its weight.
  void add(const FigurePose& other, float weight = 1);
};

// A pure function of clip and time.
FigurePose poseAt(const Motion& motion, float time);

}  // namespace engine
