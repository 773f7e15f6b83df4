/*
 * Prepares a pooled effect for each new use. The particle systems and animators are gathered once,
 * at creation; every enabling then restarts the particles, and resetChanges undoes what the last
 * user altered. The speed isn't among that, so each use has to set its own.
 */
#include "battle/fx/fx_effect.h"

#include "battle/fx/run_dummy.h"
#include "engine/motion/animator.h"
#include "engine/scene/scene_object.h"
#include "engine/view/particles.h"

using namespace engine;

REGISTER(FxEffect)

void FxEffect::onCreated() {
  particles_ = object().getAllInChildren<ParticleSystem>();
  // Has the same order as `particles_`. A system that is destroyed later leaves an empty entry
  // there, so the indexes still match.
  for (const Ref<ParticleSystem>& system : particles_) loops_.push_back(system->loop);
  animators_ = object().getAllInChildren<Animator>();
  if (object().getInChildren<TrailRenderer>()) IsTrail = true;
}

// Clears the particles of the previous use. Trails clear themselves.
void FxEffect::onEnabled() {
  for (const Ref<ParticleSystem>& system : particles_) {
    if (!system) continue;
    system->stop();
    system->clear();
    // The others stay empty until something else starts them.
    if (system->playOnCreation) system->play();
  }
}

Vec3 FxEffect::GetBaseScale() const { return object().localScale(); }

void FxEffect::resetChanges() {
  for (std::size_t i = 0; i < particles_.size(); ++i)
    if (particles_[i]) particles_[i]->loop = loops_[i];
  if (const Ref<RunDummy> follower = object().get<RunDummy>()) follower->setEnabled(false);
}

void FxEffect::setSpeed(float speed) {
  for (const Ref<ParticleSystem>& system : particles_)
    if (system) system->simulationSpeed = speed;
  for (const Ref<Animator>& animator : animators_)
    if (animator) animator->speed = speed;
}
