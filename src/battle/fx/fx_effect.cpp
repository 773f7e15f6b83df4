#include "battle/fx/fx_effect.h"

#include "engine/motion/animator.h"
#include "engine/scene/scene_object.h"
#include "engine/view/particles.h"

using namespace engine;

REGISTER(FxEffect)

void FxEffect::onCreated() {
  particles_ = object().getAllInChildren<ParticleSystem>();
  animators_ = object().getAllInChildren<Animator>();
  if (object().getInChildren<TrailRenderer>()) IsTrail = true;
}

// Nothing of its last use may show. Trails clear themselves.
void FxEffect::onEnabled() {
  for (const Ref<ParticleSystem>& system : particles_) {
    if (!system) continue;
    system->stop();
    system->clear();
    if (system->playOnCreation) system->play();
  }
}

void FxEffect::setSpeed(float speed) {
  for (const Ref<ParticleSystem>& system : particles_)
    if (system) system->simulationSpeed = speed;
  for (const Ref<Animator>& animator : animators_)
    if (animator) animator->speed = speed;
}
