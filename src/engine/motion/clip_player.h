// Plays clips by name. Clips on different layers run side by side; on one layer the latest takes the place of the
// others. Events fire in the frame's animation step, never within a call of `play` or the like.
#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/motion/animated.h"
#include "engine/motion/curve_writer.h"
#include "engine/motion/figure_pose.h"
#include "engine/motion/playhead.h"

namespace engine {

// One clip of a player. It may be set to any time or speed directly; `enabled` tells whether it runs.
class ClipState final : public Object, public Playhead {
 public:
  std::string name;
  Ref<Clip> clip;
  int layer = 0;
  float weight = 1;
  Wrap wrap = Wrap::inherit;  // inherits the player's, or else the clip's

  float length() const { return clip ? clip->length : 0; }

 private:
  friend class ClipPlayer;
  float fade_ = 0;  // change of weight per second; negative: fading out, and the clip stops at weight 0
};

class ClipPlayer : public Animated {
  COMPONENT(ClipPlayer, Animated)

  // Without effect: everything counts as visible, so clips always run.
  enum class Culling { always, basedOnRenderers };
  enum class Stop { SameLayer, All };

  std::vector<Ref<Clip>> clips;
  OrderedMap<std::string, Ref<Clip>> named;  // more clips, under other names than their own
  Ref<Clip> clip;                            // what `play` without a name plays
  bool autoplay = false;
  Wrap wrap = Wrap::inherit;
  Culling culling = Culling::always;
  FIELDS(clips, named, clip, autoplay, wrap, culling)

  // Returns null if there is no clip of that name. The reference is valid until the clip is removed.
  Ref<ClipState> state(std::string_view name);
  const std::vector<std::unique_ptr<ClipState>>& states();
  // Adds a clip under its own name, or under `name` if given; replaces a clip of the same name.
  void add(const Ref<Clip>& added, std::string_view name = "");
  void remove(std::string_view name);

  // Starts a clip and stops the others, on its layer or all. A clip that runs already isn't restarted, unless it
  // is fading out. An unknown name has no effect.
  void play();
  void play(std::string_view name, Stop others = Stop::SameLayer);
  void play(ClipState& own, Stop others) { startClip(own, others, 0); }
  void crossFade(std::string_view name, float seconds = 0.3f, Stop others = Stop::SameLayer);
  // Continues a clip from that time, also if it has ended.
  void resume(ClipState& own, float time);
  // Plays the clip as soon as no other runs on its layer.
  void queue(std::string_view name);
  // Stops all clips, or one. The figure is at rest at once.
  void stop();
  void stop(std::string_view name);
  bool isPlaying();
  bool isPlaying(std::string_view name);

  // Returns the pose that all running clips together give a paper figure, with what is left of those that were cut off.
  FigurePose pose();

  void onEnabled() override;
  void animate() override;

 private:
  void startClip(ClipState& next, Stop others, float fadeSeconds);
  void cutOff(ClipState& running);  // stops it, but lets its pose fade
  void fadeRemainder();
  void wake(const ClipState& own);
  void advance(ClipState& running);
  void playQueued();

  std::vector<std::unique_ptr<ClipState>> states_;
  std::vector<char> awake_;  // for each state, whether it may be running; `animate` skips the others
  std::vector<std::unique_ptr<ClipState>> removed_;  // freed in the next animation step: their events may be running
  std::size_t known_ = 0;                            // number of `clips` that have a state
  bool namedKnown_ = false;
  std::vector<std::string> queue_;
  FigurePose remainder_;      // pose of the clips that others have cut off; fades, so that the figure doesn't jump
  float remainderShare_ = 0;  // of `remainder_` that is still seen
  CurveWriter curves_;
};

}  // namespace engine
