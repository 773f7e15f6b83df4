/*
 * Flies a projectile along `dir` without a chosen target and finds its victims by contact. SetData
 * and SetDirection prepare a flight, and OnExecute moves the object while `onContact` passes new
 * objects to the event manager. `checkDestroy` records a hit in `hasHit`, which OnExecute reads at
 * the end.
 */
#include "battle/fx/tween/fx_throw_n_target.h"

#include <algorithm>

#include "battle/ai/stage_ai_handler.h"
#include "battle/fx/actor_fx_event_manager.h"
#include "core/assets/object_pool.h"
#include "engine/data/template.h"
#include "engine/physics/contact.h"
#include "engine/scene/clock.h"
#include "engine/view/renderer.h"

using namespace engine;

REGISTER(FxThrowNTarget)

namespace {

const std::string tintColor = "_TintColor";

}  // namespace

void FxThrowNTarget::SetData(const GameObject& thrower, Vec3 from, const SkillBuffs& carried) {
  FxThrow::SetData(thrower, nullptr, true, from, carried);
  tartgetCheck.clear();
  hasHit = false;
  // Needs `isChainAttack`, which the base call has just set. For a chain attack, 2 seconds at a
  // time scale of 0.5 become 1.
  lingerTime = isChainAttack ? maintainTime * gameClock().timeScale : maintainTime;
}

Sequence FxThrowNTarget::OnExecute() {
  const Vec3 end = actor->position() + dir * distance;
  const float flightTime = distance / velocity;
  object().setRotation(lookAlong(dir));
  for (const Ref<Renderer>& renderer : renderers) setAlpha(renderer, tintColor, 1);

  // A `distance` of 0 skips the loop, and with it the division by `flightTime`.
  for (float elapsed = 0; elapsed < flightTime;) {
    co_await nextStep();
    elapsed += stepTime();
    const float share = clamp01(elapsed / flightTime);
    if (share > fadeTime)
      for (const Ref<Renderer>& renderer : renderers) setAlpha(renderer, tintColor, 1 - share);
    object().setPosition(lerp(startPos, end, share));
  }
  ObjectPool::Instance()->doDestroy(object(), lingerTime);
  // Touching an object is not enough to prevent the evade count; only `checkDestroy` sets the
  // flag.
  if (StageAIHandler* thrower = StageAIHandler::of(actor); thrower && !hasHit) thrower->AddEvadeCount();
}

void FxThrowNTarget::onContact(const Contact& contact) {
  if (!activeAndEnabled() || !actor || !contact.object) return;
  if (std::ranges::find(tartgetCheck, contact.object) != tartgetCheck.end()) return;
  // Lists the object before reporting it, so repeated contacts in this flight are ignored.
  tartgetCheck.push_back(contact.object);
  ActorFxEventManager::getInstance().playTriggerStay(*this, actor, contact.object, buffs);
}

void FxThrowNTarget::checkDestroy() {
  hasHit = true;
  if (!isPenetration) ObjectPool::Instance()->doDestroy(object());
}
