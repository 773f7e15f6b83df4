/*
 * Moves a projectile from `startPos` to the target's position, which is read once, so a target
 * that walks on is not followed. SetData has to come before OnExecute, which uses `target`
 * unchecked. At the end FxThrow calls `arrive`, which shows the hit, passes on damage and buffs,
 * and returns the object to the pool. FxArrow replaces the flight and doesn't call `arrive`.
 */
#include "battle/fx/tween/fx_throw.h"

#include "battle/fx/actor_fx_event_manager.h"
#include "battle/fx/fx_effect_util.h"
#include "battle/sound/sound_handler.h"
#include "battle/units/stage_animation_handler.h"
#include "core/assets/object_pool.h"
#include "core/base/mathfx.h"
#include "data/tables/stage_unit_script.h"
#include "engine/data/template.h"
#include "engine/scene/clock.h"
#include "engine/view/renderer.h"

using namespace engine;

REGISTER(FxThrow)
REGISTER(FxArrow)

namespace {

const std::string mainColor = "_Color";
constexpr float fadeRate = 5;  // the projectile fades out within the last fifth of its flight

}  // namespace

void FxThrow::Init() { renderers = object().getAllInChildren<Renderer>(); }

void FxThrow::SetData(const GameObject& thrower, const GameObject& aim, bool hits, Vec3 from,
                      const SkillBuffs& carried) {
  actor = thrower;
  target = aim;
  isHit = hits;
  startPos = from;
  buffs = carried;
  // Reads `actor`, so it has to follow the assignment above.
  SetAttackSound();
}

void FxThrow::SetAttackSound() {
  const StageAnimationHandler* const actions = StageAnimationHandler::of(actor);
  const bool isUnit = actions && actions->script;
  if (isUnit) atkSort = actions->script->GetSkill(actions->GetCurrentSkillAnimationIndex()).HitKind;
  isChainAttack = isUnit && actions->GetNowState() == ActorState::SKILL_CHAIN;
}

Sequence FxThrow::OnExecute() {
  const Vec3 end = target->position();
  const float flightTime = distance(startPos, end) / velocity;
  const Ref<Renderer> body = renderers.empty() ? nullptr : renderers.front();
  object().setRotation(lookAlong(end - startPos, object().rotation()));
  // Undoes the fading of an earlier flight, since pooled objects are used again.
  setAlpha(body, mainColor, 1);

  for (float elapsed = 0;;) {
    co_await nextStep();
    elapsed += stepTime();
    // Leaving before the division keeps a flight of zero length from dividing by zero.
    if (elapsed >= flightTime) break;
    const float share = elapsed / flightTime;
    // At a share of 0.9 the alpha is 0.1 * 5 = 0.5. With a `fadeTime` below 0.8 the clamp holds it
    // at 1 until 0.8.
    if (!isHit && share > fadeTime) setAlpha(body, mainColor, clamp01((1 - share) * fadeRate));
    object().setPosition(lerp(startPos, end, share));
  }
  object().setPosition(end);
  arrive();
}

void FxThrow::arrive() {
  // Either object may have gone during the flight; the projectile returns to the pool all the
  // same.
  if (actor && target) {
    showHit(target);
    ActorFxEventManager::getInstance().SetDamage(actor, target);
    ActorFxEventManager::getInstance().AddBuff12(actor, target, buffs);
  }
  ObjectPool::Instance()->doDestroy(object());
}

void FxThrow::showHitEffect(const GameObject& victim) const {
  if (hitEffect) FxEffectUtil::MakeFxEffectAtActorNode(hitEffect->object, victim);
}

void FxThrow::showHit(const GameObject& victim) const {
  showHitEffect(victim);
  AttackSoundPlay(victim);
}

void FxThrow::AttackSoundPlay(const GameObject& victim) const {
  if (const Ref<SoundHandler> sounds = victim->get<SoundHandler>()) sounds->PlayHitSound(atkSort);
}

// This and `stepTime` must choose by the same flag. Counting physics steps while waiting for
// frames would change the speed of the flight.
Wait FxThrow::nextStep() const { return isChainAttack ? nextFrame() : nextPhysicsStep(); }
float FxThrow::stepTime() const { return isChainAttack ? gameClock().realFrameTime : Clock::physicsStep; }

void FxThrow::setAlpha(const Ref<Renderer>& renderer, const std::string& property, float alpha) {
  if (!renderer || !renderer->sharedMaterial) return;
  // A material without this colour property stays as it is.
  if (Color* color = renderer->material().colors.find(property)) color->a = alpha;
}

Sequence FxArrow::OnExecute() {
  const Vec3 end = target->position();
  const float flightTime = distance(startPos, end) / velocity;
  for (float elapsed = 0;;) {
    co_await nextPhysicsStep();
    elapsed += Clock::physicsStep;
    // The last step gets exactly 1, so the comparison below is reliable, and a zero flight time is
    // not divided by.
    const float share = elapsed < flightTime ? elapsed / flightTime : 1;
    _owner->setLocalRotation(fromEuler(lerp(_startRotate, _endRotate, share)));
    if (share == 1) break;
    object().setPosition(lerp(startPos, end, share) + axis::up * Mathfx::Parabola(share, _dampingValue, _force));
  }
  // The loop ends before it places the object at share 1, so the end point is set here, without
  // the arc's height.
  object().setPosition(end);
}
