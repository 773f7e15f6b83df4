#include "engine/base/random.h"
#include "engine/motion/animator.h"
#include "engine/scene/scene_object.h"

using namespace engine;

namespace {

// Starts the object's animation after a random delay, so that the leaves of a tree don't move in step.
struct LeafAnimation : Component {
  LOCAL_COMPONENT(LeafAnimation, Component)

  void onStarted() override { after(randomFloat(0, 2), &LeafAnimation::PlayAni); }
  void PlayAni() { object().get<Animator>()->setTrigger("Start"); }
  OPERATIONS(PlayAni)
};

}  // namespace
