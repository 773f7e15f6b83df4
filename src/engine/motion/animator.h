// Animates panels of the interface, banners and floating numbers, by playing the states of a controller, one at a time.
// Even a state without a motion takes some time and ends, because screens wait for its end.
#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/motion/animated.h"
#include "engine/motion/curve_writer.h"
#include "engine/motion/playhead.h"

namespace engine {

// Entered by its name, also as a trigger. A state that doesn't loop holds its last frame.
struct AnimatorState : Motion {
  std::string clip;  // the motion's name in code, if it isn't the state's
  FIELDS_WITH(Motion, clip)
};

class AnimatorController final : public Object {
 public:
  static std::unique_ptr<AnimatorController> read(std::string_view bytes, const std::string& path);

  std::string initial;  // the state on activation; may be empty
  std::vector<AnimatorState> states;
  FIELDS(initial, states)
};

// If the controller lacks a state, the one of builtin/motions.animator that its name ends with is played: "on" for
// "PopupOn". If that is missing, too, nothing moves, but the state still lasts 0.3 s.
class Animator : public Animated {
  COMPONENT(Animator, Animated)

  Ref<AnimatorController> controller;
  float speed = 1;
  bool unscaled = false;  // runs on real time
  FIELDS(controller, speed, unscaled)

  // Plays a state from `normalizedTime` on: 0 is its start, 1 its end.
  void play(std::string_view state, float normalizedTime = 0);
  void setTrigger(std::string_view trigger) { play(trigger); }
  // How far the current state has run: 1 is played through. A loop goes on counting.
  float normalizedTime() const;
  const std::string& currentState() const { return state_; }
  // Puts the animated objects back, and plays the initial state.
  void rebind();
  // nullptr if the controller has no motion of that name. Without a controller every name has one, of the usual length.
  const Motion* clip(std::string_view name) const;

  void onEnabled() override;
  void onDisabled() override;
  void animate() override;

 private:
  struct Known {
    const Motion& motion;
    Ref<Object> asset;
  };
  Known current() const;

  std::string state_;
  Playhead head_;
  bool settled_ = false;  // holds its last frame, and no longer writes to the objects
  float played_ = 0;      // seconds of the current state, all rounds of a loop
  CurveWriter curves_;
};

}  // namespace engine
