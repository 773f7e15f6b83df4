// Runs through a motion and fires its events: what clip players and animators have in common.
#pragma once

#include <optional>

#include "engine/motion/clip.h"
#include "engine/scene/component.h"

namespace engine {

struct Playhead {
  float time = 0;  // may be written at any time, which fires no events
  float speed = 1;
  bool enabled = false;  // true while the motion runs or holds its last frame

  void restart() {
    time = 0;
    enabled = true;
    ++run_;
  }
  // Stops and rewinds.
  void stop() {
    time = 0;
    enabled = false;
    ++run_;
  }
  // Advances by `seconds` times the speed. Each event that is crossed is called on the nearest object, from that of
  // `player` upwards, that has the operation. Returns the time to show, or nullopt if a handler has stopped or
  // restarted the motion, changed `time`, or destroyed `player` or `asset`, which holds the motion.
  std::optional<float> advance(Component& player, const Ref<Object>& asset, const Motion& motion, Wrap wrap,
                               float seconds);

 private:
  bool fireUntil(float end, Component& player, const Ref<Object>& asset, const Motion& motion);

  unsigned run_ = 0;
};

}  // namespace engine
