// Stun, sleep, holds and provocation, and the states for escaping and for running in fear.
#include <algorithm>

#include "battle/ai/stage_ai_handler.h"
#include "battle/buffs/stage_buff_handler.h"
#include "battle/commands/command_parameters.h"
#include "battle/numbers/hero_battle_data.h"
#include "battle/numbers/stage_unit_status.h"
#include "battle/units/actor_states.h"
#include "battle/units/ground.h"
#include "battle/units/stage_animation_handler.h"
#include "data/tables/buff_kind.h"
#include "data/tables/stage_unit_script.h"
#include "engine/physics/body.h"
#include "engine/scene/clock.h"

using namespace engine;
using enum Unit::BUFF_KIND;
using PlayMode = StageAnimationHandler::PlayMode;

namespace {

constexpr int attacksBeforeEscape = 3;
constexpr float leastEscapeGap = 0.1f;  // how far inside the unit's range the target must stand
constexpr float leastRunTime = 0.1f;    // seconds; shorter runs don't begin
constexpr float longestEscape = 3;      // seconds

constexpr float fearPace = 0.2f;  // units a second for a moving speed of 1
constexpr float leastFearRoom = 0.1f;
constexpr int fearTurnStep = 10;  // degrees

struct Run {
  Vec3 direction{0};
  float distance = 0;
};

void face(StageAnimationHandler& unit, Vec3 direction) {
  unit.SetRotation(lookAlong(direction, unit.object().rotation()));
}

// Straight away from the target, until that is just within range; a wall or `longestEscape` can end the run earlier.
Run escapeFrom(const StageAnimationHandler& unit, const GameObject& target) {
  if (!target) return {};
  const Vec3 here = unit.object().position();
  const float gap = unit.script->GetAttackRange() - distance(here, target->position());
  if (gap < leastEscapeGap) return {};
  const Vec3 away = groundDirection(target->position(), here);
  return {away, unit.aihandler->checkCollision(away, std::min(gap, unit.getMovingDistance() * longestEscape))};
}

// Turns the run by the smallest angle, to either side, that leaves enough space.
Run GetFearDir(const StageAnimationHandler& unit, Run run) {
  const float room = std::max(leastFearRoom, unit.getMovingDistance() * leastRunTime * fearPace);
  // If less than that is left to run, no direction has enough space.
  if (run.distance < room || unit.aihandler->checkCollision(run.direction, run.distance) >= room) return run;

  const auto tryTurn = [&](int degrees) {
    const Vec3 direction = normalized(turned(run.direction, float(degrees)));
    return Run{direction, unit.aihandler->checkCollision(direction, run.distance)};
  };
  for (int degrees = fearTurnStep; degrees < 180; degrees += fearTurnStep) {
    const Run right = tryTurn(degrees), left = tryTurn(-degrees);
    const Run& better = right.distance > left.distance ? right : left;
    if (better.distance >= room) return better;
  }
  return run;
}

// Whether the end of a push has stopped the unit.
bool hasBeenStopped(const StageAnimationHandler& unit) { return unit.rigid && unit.rigid->kinematic; }

}  // namespace

void StageAnimationHandler::updateDebuff() {
  const bool wasHeld = debuffMove;
  isSleep = buffHandler->getBuffExist(BUFF_SLEEP);
  isDontMove = buffHandler->getBuffExist(BUFF_DONT_MOVE);
  isFear = buffHandler->getBuffExist(BUFF_FEAR);
  isStun = buffHandler->getBuffExist(BUFF_STUN);
  debuffMove = isCantMove > 0 || isDontMove || isDebuffAttack();

  if (isDebuffMove())
    aihandler->stopMoveToTarget();
  else if (wasHeld && !status->isDie())
    aihandler->startMoveToTarget();
}

void StageAnimationHandler::updateDebuffAndFearRun() {
  updateDebuff();
  if (isFear) buffHandler->DoFearRun();
}

bool StageAnimationHandler::isDebuffMove() const { return debuffMove || (aihandler && aihandler->isLineOut); }

void StageAnimationHandler::PlayDebuffMove() {
  if (status->isDie() || IsPlayKnock()) return;  // the end of the knockback or knockdown checks the buffs
  updateDebuff();
  if (GetNowState() != ActorState::FEARRUN && (isStun || isSleep || isDontMove)) playIdle();
}

void StageAnimationHandler::playFear(float time, const Actor& attacker) {
  if (status->isDie()) return;
  updateDebuff();
  if (object().activeInTree()) SetState(ActorState::FEARRUN, ActorStateFEARRUN::Parameters{time, attacker});
}

void StageAnimationHandler::playProvoke(float /*time*/, const Actor& attacker) {
  provokeTarget = attacker;
  aihandler->retargeting();
}

void StageAnimationHandler::resetProvokeTarget() { playProvoke(0, nullptr); }

bool StageAnimationHandler::CheckStartEscape() const {
  if (script->IsMelee() || script->hero_move_speed == 0 || attackCount < attacksBeforeEscape) return false;
  if (!object().activeInTree() || isCantMove > 0 || status->isDie() || CheckPlayingAttackAndSkill()) return false;
  if (isPushing || isCharging) return false;
  const float room = escapeFrom(*this, aihandler->target).distance;
  return room > 0 && room >= getMovingDistance() * leastRunTime;
}

Sequence ActorStateESCAPE::OnEnter(const CommandParameters&) {
  StageAnimationHandler& own = unit();
  const GameObject& target = own.aihandler->target;
  const Run run = escapeFrom(own, target);
  const float pace = own.getMovingDistance();
  const Vec3 begin = own.object().position();
  own.ChangeAnimation(own.aniMove, PlayMode::SameLayer, own.battleData->GetMovingSpeed());
  if (!own.isDebuffMove()) face(own, run.direction);  // otherwise the run ends in the next frame
  own.SetVelocity(run.direction * pace);

  float timeLeft = pace > 0 ? run.distance / pace : 0;
  do {
    co_await nextFrame();
    timeLeft -= gameClock().frameTime;
  } while (target && !own.isDebuffMove() && !hasBeenStopped(own) && timeLeft > 0 &&
           distance(begin, own.object().position()) <= run.distance);

  face(own, target ? groundDirection(own.object().position(), target->position()) : -run.direction);
  own.playIdleBattle();
}

void ActorStateESCAPE::OnExit() {
  unit().attackCount = 0;
  if (!unit().isPushing && !unit().isCharging) unit().SetVelocityZero();
}

Sequence ActorStateFEARRUN::OnEnter(const CommandParameters& list) {
  StageAnimationHandler& own = unit();
  const auto [time, attacker] = list.as<Parameters>();
  const float speed = own.battleData->GetMovingSpeed() * fearPace;
  Run run{-own.object().forward(), speed * time};

  for (float elapsed = 0; elapsed < time;) {
    const bool isThrown = own.isPushing || own.isCharging;
    if (!own.enableFearRun()) {
      own.ChangeAnimation(own.aniIdle, PlayMode::SameLayer, 1);
      if (!isThrown) own.SetVelocityZero();
    } else if (!isThrown && own.aniMove) {
      // If the attacker is gone, the unit keeps its direction.
      if (attacker) run.direction = groundDirection(attacker->position(), own.object().position());
      run = GetFearDir(own, run);
      face(own, run.direction);
      own.SetVelocity(run.direction * speed);
      own.ChangeAnimation(own.aniMove, PlayMode::All, speed);
    }
    co_await nextFrame();
    elapsed += gameClock().frameTime;
    run.distance -= speed * gameClock().frameTime;
  }
  co_await nextFrame();
  own.updateDebuff();
  own.playIdleBattle();
}

void ActorStateFEARRUN::OnExit() {
  if (!unit().isPushing && !unit().isCharging) unit().SetVelocityZero();
}
