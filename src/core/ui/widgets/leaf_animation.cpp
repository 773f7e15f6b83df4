#include "engine/base/random.h"
#include "engine/motion/animator.h"
#include "engine/scene/scene_object.h"

using namespace engine;

namespace {

// Starts the animation beside it after a moment of its own, so that a tree's leaves don't move as one.
struct LeafAnimation : Component {
  LOCAL_COMPONENT(LeafAnimation, Component)

  void onStarted() override { after(randomFloat(0, 2), &LeafAnimation::PlayAni); }
  void PlayAni() { object().get<Animator>()->setTrigger("Start"); }
  OPERATIONS(PlayAni)
};

}  // namespace
