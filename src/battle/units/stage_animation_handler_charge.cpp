// Charges in a straight line, and collisions with units in the way. A unit that is pulled charges toward the puller.
#include <algorithm>

#include "battle/ai/stage_ai_handler.h"
#include "battle/buffs/stage_buff_handler.h"
#include "battle/commands/movement_commands.h"
#include "battle/loading/stage_resource_manager.h"
#include "battle/numbers/stage_unit_status.h"
#include "battle/units/ground.h"
#include "battle/units/stage_animation_handler.h"
#include "data/tables/buff_kind.h"
#include "data/tables/stage_unit_script.h"
#include "engine/base/random.h"
#include "engine/physics/queries.h"
#include "engine/scene/clock.h"

using namespace engine;
using Actor = StageAnimationHandler::Actor;

namespace {

constexpr float chargeSpeed = StageAnimationHandler::chargeSpeed;
// Added to the unit's position for every cast in this file, so that the spheres don't start at the
// ground.
constexpr Vec3 chest = axis::up;  // height above the feet at which collisions are checked
constexpr float lookAhead = 2;
constexpr float wallProbeRadius = 0.5f;
constexpr float pushDistance = 2;

// The direction needn't have length 1, as wayToTarget returns the whole flattened offset.
// commandChargeAttack normalizes it before use.
struct Way {
  Vec3 direction;
  float distance;
};

// How a unit charges; see commands::Charge. Objects in the way always break.
struct Manner {
  // The first flag has an effect only together with the second, and isPulling overrides both: a
  // pulled unit rams nobody.
  bool isDuringCollision, isCheckCollision, isPulling;
};
constexpr Manner ramming{true, true, false};
// Passes units on the way without touching them and hits only those in reach where the charge
// ends.
constexpr Manner rammingAtTheEnd{false, true, false};
constexpr Manner harmless{false, false, false};
// The collision flags are set here but playChargeAttack masks them. What remains is that neither a
// knockdown nor a movement debuff stops the pull.
constexpr Manner pulled{true, true, true};

// Turns a distance into a duration, since playChargeAttack runs by time at constant speed. The
// starting position travels with the command so that the receiver begins from the same spot.
void sendCharge(const StageAnimationHandler& unit, Way way, Manner manner) {
  Command::send(unit.object(), commands::Charge{.time = way.distance / chargeSpeed,
                                                .direction = way.direction,
                                                .from = unit.object().position(),
                                                .isDuringCollision = manner.isDuringCollision,
                                                .isCheckCollision = manner.isCheckCollision,
                                                .isPulling = manner.isPulling});
}

// Up to the target's body; without a target, a distance of 1 straight ahead.
Way wayToTarget(const StageAnimationHandler& unit) {
  const StageAnimationHandler* target = StageAnimationHandler::of(unit.aihandler->target);
  const Vec3 direction =
      flattened(target ? target->object().position() - unit.object().position() : unit.object().forward());
  const float gap = target ? unit.GetDistance(*target) : 0;
  // A gap of 0 or less means that the bodies already overlap or that there is no target. The
  // length of the flattened vector is used then, so the charge doesn't get a negative time.
  return {direction, gap > 0 ? gap : length(direction)};
}

// Measures from centre to centre, height included, and doesn't stop at the other's body as
// wayToTarget does.
Way wayBetween(const SceneObject& from, const SceneObject& to) {
  const Vec3 way = to.position() - from.position();
  return {normalized(way), length(way)};
}

// Uses the x extent of the bounds as the radius of the body. A missing collider counts as a point.
float halfWidth(const Ref<Collider>& collider) { return collider ? collider->bounds().extents.x : 0; }

// A cast reaches farther than the bodies do, so its hits are filtered here. With half-widths of
// 0.5 and 1, a hit at 1.5 counts and one at 1.6 doesn't.
bool touches(const StageAnimationHandler& unit, const Hit& hit) {
  return hit.collider && hit.distance <= halfWidth(hit.collider) + halfWidth(unit.heroCollider);
}

float beforeWall(const StageAnimationHandler& unit, float dist) {
  const SceneObject& own = unit.object();
  // The cast is shorter by the probe's radius because the sphere's front runs ahead of its centre:
  // for a distance of 5 the centre travels 4.5.
  for (const Hit& hit : sphereCast(own.position() + chest, wallProbeRadius, own.forward(), dist - wallProbeRadius))
    if (unit.resourcemanager && touches(unit, hit) && unit.resourcemanager->CheckWall(hit.collider))
      return std::min(hit.distance, dist);
  return dist;
}

// Breaks a destructible object with damage equal to its remaining HP. Returns true to tell
// checkCollision that this contact is settled and needs no push.
bool pushObject(StageAnimationHandler& met, const Actor& enemy) {
  if (met.script->kind != Unit::KIND::OBJECT_DESTROY) return false;
  StageAnimationHandler::sendCommandDoDamageEvent(
      met.object(), {.attacker = enemy, .damage = met.status->GetCurrentHP(), .skill = true});
  return true;
}

// Deals the full collision damage, not the share of a single hit that setDamage would give. Units
// of the same team are left unharmed.
void push(StageAnimationHandler& met, const StageAnimationHandler& enemy) {
  if (met.aihandler->team == enemy.aihandler->team) return;
  met.doDamageEvent(met.setCollisionDamage(enemy.object()), true);
}

// Moves a unit aside by at most the room that its AI finds, up to pushDistance. A unit already
// being pushed is skipped, so that contacts in successive physics steps don't restart its push.
void SendPush(const StageAnimationHandler& met, const SceneObject& enemy) {
  if (met.isPushing || met.IsSuperMonster() || met.status->isDie()) return;
  const Vec3 away = groundDirection(enemy.position(), met.object().position());
  if (const float room = met.aihandler->checkCollision(away, pushDistance); room > 0)
    Command::send(met.object(), commands::Push{.direction = away, .distance = room});
}

// The first contact with a unit damages it if it is an enemy, every later one pushes it. Returns true if the charge has
// hit a super monster.
bool checkCollision(StageAnimationHandler& unit, Vec3 direction, bool isPush, Units& collisionList) {
  const Vec3 origin = unit.object().position() + chest;
  for (const Hit& hit : sphereCast(origin, halfWidth(unit.heroCollider), direction, lookAhead)) {
    if (!unit.alive() || !unit.isCharging) break;  // stopped by the unit that it has just hit
    if (!touches(unit, hit)) continue;
    const Actor other = hit.collider->object();
    StageAnimationHandler* met = StageAnimationHandler::of(other);
    // pushObject acts inside this condition and stands before the test of isPush on purpose:
    // objects must break even in charges that leave units alone.
    if (!met || met == &unit || !met->script || pushObject(*met, unit.object()) || !isPush) continue;

    // The list lasts for the whole charge, so a unit that stays in reach for many steps is damaged
    // only once. Allies are listed too: the first contact does nothing to them, the next one
    // pushes them.
    if (std::ranges::count(collisionList, other) > 0) {
      SendPush(*met, unit.object());
    } else {
      collisionList.push_back(other);
      push(*met, unit);
    }
    // Reached only with isPush set, so charges that don't ram pass through super monsters.
    if (met->IsSuperMonster()) return true;
  }
  return false;
}

// Moves the unit until the time is up, a super monster blocks it or something else takes over. The
// flag isCharging is shared with StopCharge, and code outside ends the charge by clearing it.
Sequence playChargeAttack(StageAnimationHandler& unit, float time, Vec3 direction, Manner manner,
                          Units& collisionList) {
  const bool rams = manner.isCheckCollision && !manner.isPulling;
  // Emptied at the start, so that a new charge can damage the same units again.
  collisionList.clear();
  unit.isCharging = true;
  unit.SetRotation(lookAlong(direction, unit.object().rotation()));

  // The time is tested with <=, so even a time of 0 gives one step. A movement debuff ends a
  // charge of the unit's own, but not a pull.
  for (float t = 0; t <= time && (manner.isPulling || !unit.isDebuffMove()); t += Clock::physicsStep) {
    const bool isBlocked = checkCollision(unit, direction, rams && manner.isDuringCollision, collisionList);
    if (!unit.isCharging) co_return;  // a collision has killed it, or thrown it back
    if (isBlocked) break;
    unit.SetVelocity(direction * chargeSpeed);
    co_await nextPhysicsStep();
    // Leaves through the common end below. The final checkCollision then hits nobody, because it
    // stops at once while isCharging is false.
    if (!unit.isCharging) break;  // its AI was reset
    if (unit.isKnocked() && !manner.isPulling) {
      unit.isCharging = false;
      co_return;  // the knockdown moves it now
    }
  }
  // The only contact with units for rammingAtTheEnd. For ramming it is one more check at the final
  // position. It must come before isCharging is cleared, or it would find nothing to do.
  checkCollision(unit, direction, rams, collisionList);
  unit.isCharging = false;
  unit.SetVelocityZero();
}

// Slides the unit at charge speed for as long as the distance takes. Walking is suspended
// meanwhile, since the AI would otherwise steer against the push.
Sequence playPush(StageAnimationHandler& unit, Vec3 direction, float dist) {
  const Vec3 from = unit.object().position();
  unit.isPushing = true;
  unit.aihandler->stopMoveToTarget();
  unit.SetVelocity(direction * chargeSpeed);
  co_await seconds(dist / chargeSpeed);
  // Gets the start and the planned offset, not the position that physics has reached.
  unit.land(from, direction * dist);
  unit.isPushing = false;
  // A debuff that forbids moving may have arrived during the push, so walking resumes only without
  // one.
  if (!unit.isDebuffMove()) unit.aihandler->startMoveToTarget();
}

// The buff's value is a chance in percent: at 30, a roll of 29 resists and a roll of 30 doesn't. A
// value of 0 never succeeds, and then only the unit's innate resistance counts.
bool resistsPulling(const StageAnimationHandler& unit) {
  return float(randomInt(0, 100)) < unit.buffHandler->getBuffValue(Unit::BUFF_KIND::BUFF_PULLING_RESIST) ||
         unit.script->resistance == Unit::RESISTANCE::PULLING;
}

// Velocity is zeroed only if the sequence was really running, so stopping an idle one leaves
// movement from another source untouched.
void stop(StageAnimationHandler& unit, const SequenceHandle& move) {
  if (!move.running()) return;
  move.stop();
  unit.SetVelocityZero();
}

}  // namespace

// A negative distance means "to the current target". Any other value is a distance straight ahead.
void StageAnimationHandler::chargeAttack(float dist) {
  sendCharge(*this, dist < 0 ? wayToTarget(*this) : Way{object().forward(), dist}, ramming);
}

void StageAnimationHandler::chargeAttackFarEnemy() {
  if (const Actor farthest = aihandler->GetMostFarTarget()) sendCharge(*this, wayBetween(object(), *farthest), ramming);
}

void StageAnimationHandler::chargeNoKnockBackAttack() { sendCharge(*this, wayToTarget(*this), harmless); }

// Unlike the charges through wayToTarget alone, this one does nothing without a target. A wall can
// shorten the way.
void StageAnimationHandler::CollisionAttack() {
  if (!aihandler->target) return;
  const Way way = wayToTarget(*this);
  sendCharge(*this, {way.direction, beforeWall(*this, way.distance)}, rammingAtTheEnd);
}

// The command goes to the pulled unit, not to this one, and leads it to this unit's centre.
// Resistance is rolled only after the other checks, so a dead or inactive unit shows no text.
void StageAnimationHandler::pulling(const Actor& target) {
  StageAnimationHandler* other = of(target);
  if (!other || !other->script || !target->activeInTree() || other->status->isDie()) return;
  if (resistsPulling(*other)) return other->SetBuffText(Unit::BUFF_KIND::BUFF_PULLING_RESIST);
  sendCharge(*other, wayBetween(*target, object()), pulled);
}

void StageAnimationHandler::pulling(const Units& targets) {
  for (const Actor& target : targets) pulling(target);
}

// Receives what sendCharge sent. Charge and push both drive the velocity, so whichever is running
// is stopped before the new one starts.
void StageAnimationHandler::commandChargeAttack(const commands::Charge& charge) {
  if (!object().activeInTree()) return;
  const Manner manner{charge.isDuringCollision, charge.isCheckCollision, charge.isPulling};
  object().setPosition(charge.from);
  StopCharge();
  StopPush();
  // Comes after the stops: pulling a super monster doesn't move it, but does interrupt its own
  // charge.
  if (manner.isPulling && IsSuperMonster()) return SetVelocityZero();
  coChargeAttack = start(playChargeAttack(*this, charge.time, normalized(charge.direction), manner, collisionList));
}

void StageAnimationHandler::commandPlayPush(const commands::Push& push) {
  StopCharge();
  StopPush();
  coPush = start(playPush(*this, normalized(push.direction), push.distance));
}

// The flag is cleared even if no sequence runs, because checkCollision and playChargeAttack test
// it to notice that they have been interrupted.
void StageAnimationHandler::StopCharge() {
  stop(*this, coChargeAttack);
  isCharging = false;
}

void StageAnimationHandler::StopPush() {
  stop(*this, coPush);
  isPushing = false;
}
