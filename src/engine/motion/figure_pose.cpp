#include "engine/motion/figure_pose.h"

#include <cmath>

namespace engine {

namespace {

using Kind = Gesture::Kind;

// Rises from 0 to 1 and falls back.
float swell(float t) { return std::sin(pi * t); }
// Rises smoothly from 0 to 1.
float ease(float t) { return t * t * (3 - 2 * t); }

// `t` runs from 0 to 1 over the gesture.
FigurePose poseOf(Kind kind, float t) {
  FigurePose pose;
  switch (kind) {
    case Kind::hop:
      pose.offset.y = 0.08f * swell(t);
      pose.tilt = 4 * std::sin(2 * pi * t);
      break;
    case Kind::lean:
      pose.offset.x = 0.06f * swell(t);
      pose.tilt = 16 * swell(t);
      break;
    case Kind::swing: {  // draws back, strikes ahead, comes to rest
      const float reach = t < 0.35f ? -0.4f * swell(t / 0.35f) : swell((t - 0.35f) / 0.65f);
      pose.offset.x = 0.18f * reach;
      pose.tilt = 26 * reach;
      break;
    }
    case Kind::shake:
      pose.offset.x = 0.07f * std::sin(6 * pi * t) * (1 - t);
      pose.tilt = -6 * std::sin(6 * pi * t) * (1 - t);
      break;
    case Kind::flash: pose.flash = 1 - t; break;
    case Kind::lie:  // falls on its back, with a small hop
      pose.tilt = -84 * ease(t);
      pose.offset = {0.25f * ease(t), 0.1f * swell(t)};
      break;
    case Kind::fold:  // the waist gives way, then the feet, until it lies on the page
      pose.lean = 88 * ease(clamp01(t * 2 - 1));
      pose.fold = 88 * ease(clamp01(t * 1.5f)) - pose.lean;
      break;
    case Kind::fade: pose.fade = t; break;
    case Kind::jump: {  // crouches, flies, lands softly
      const float crouch = t < 0.2f ? swell(t / 0.2f) : t > 0.8f ? 0.6f * swell((t - 0.8f) / 0.2f) : 0;
      pose.offset.y = t > 0.2f && t < 0.8f ? 0.35f * swell((t - 0.2f) / 0.6f) : 0;
      pose.stretch = {1 + 0.1f * crouch, 1 - 0.15f * crouch};
      break;
    }
    case Kind::spin: pose.stretch.x = std::cos(2 * pi * ease(t)); break;
    case Kind::breathe: pose.stretch = {1 - 0.01f * swell(t), 1 + 0.02f * swell(t)}; break;
    case Kind::squash: pose.stretch = {1 + 0.15f * swell(t), 1 - 0.2f * swell(t)}; break;
  }
  return pose;
}

}  // namespace

void FigurePose::add(const FigurePose& other, float weight) {
  offset += other.offset * weight;
  tilt += other.tilt * weight;
  lean += other.lean * weight;
  fold += other.fold * weight;
  stretch *= Vec2(1) + (other.stretch - Vec2(1)) * weight;
  flash += other.flash * weight;
  fade += other.fade * weight;
}

FigurePose poseAt(const Motion& motion, float time) {
  FigurePose sum;
  for (const Gesture& gesture : motion.gestures) {
    if (time < gesture.start) continue;
    const float t = gesture.length > 0 ? clamp01((time - gesture.start) / gesture.length) : 1;
    FigurePose pose = poseOf(gesture.kind, t);
    // Getting up is a fall backwards, but its hop still leads up, not into the ground.
    if (gesture.kind == Gesture::Kind::lie && gesture.strength < 0) pose.offset.y = -pose.offset.y;
    sum.add(pose, gesture.strength);
  }
  return sum;
}

}  // namespace engine
