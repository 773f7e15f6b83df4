// StageAIHandler: how a unit moves over the floor.
#include <algorithm>

#include "battle/ai/extension_ai_handler.h"
#include "battle/ai/stage_ai_handler.h"
#include "battle/buffs/stage_buff_handler.h"
#include "battle/commands/movement_commands.h"
#include "battle/flow/current_battle.h"
#include "battle/numbers/hero_battle_data.h"
#include "battle/numbers/stage_unit_status.h"
#include "battle/units/ground.h"
#include "battle/units/stage_animation_handler.h"
#include "data/tables/buff_kind.h"
#include "data/tables/stage_unit_script.h"
#include "engine/physics/nav_agent.h"
#include "engine/physics/nav_obstacle.h"
#include "engine/scene/clock.h"

using namespace engine;

namespace {

constexpr float rushFactor = 1.8f;
constexpr float easingSeconds = 1.5f;  // time to change from the party's speed to the unit's own

}  // namespace

void StageAIHandler::CreateNavMesh() {
  navAgnt = object().get<NavAgent>();
  navObstacle = object().get<NavObstacle>();
  if (navAgnt && extensionAI) extensionAI->CreateNavMesh(*navAgnt);
}

void StageAIHandler::ScalingNavMesh() {
  const float radius = std::clamp(1.5f / object().localScale().x, 0.5f, 0.8f);
  if (navAgnt) navAgnt->radius = radius;
  if (navObstacle) navObstacle->radius = radius;
}

void StageAIHandler::TurnNavMesh(bool isOn, bool isStop) {
  if (aniHandler && aniHandler->IsSuperMonster()) {  // while it stands, a raid boss is an obstacle to the others
    if (navObstacle) navObstacle->setEnabled(!isOn);
    if (navAgnt) navAgnt->setEnabled(isOn);
    return;
  }
  if (!navAgnt) return;
  if (!isStop)
    navAgnt->setEnabled(isOn);
  else if (navAgnt->isEnabled())
    navAgnt->stopped = true;
}

bool StageAIHandler::mayWalk() const {
  if (!navAgnt || isEnd_ || isPause || isLineOut || isChainAttackDirection || unit->hero_move_speed <= 0) return false;
  const ActorState state = aniHandler->GetNowState();
  const bool isStriking = state >= ActorState::SKILL0 && state <= ActorState::SKILL_SELECT;
  return !isStriking && !extensionAI->isAIBusy() && !aniHandler->isDebuffMove() && !aniHandler->IsPlayKnock();
}

void StageAIHandler::startMoveToTarget() {
  // The end of a push calls this again; after a knockdown the AI makes a new decision.
  if (!extensionAI || aniHandler->isPushing || aniHandler->isKnocked()) return;
  aniHandler->SetVelocityZero();
  if (!mayWalk()) return;
  TurnNavMesh(true, false);
  if (navAgnt->hasPath()) aniHandler->playMove(getMovingSpeed());
  if (navAgnt->activeAndEnabled()) navAgnt->stopped = false;
}

void StageAIHandler::stopMoveToTarget() {
  if (!navAgnt) return;
  navAgnt->velocity = Vec3(0);
  if (navAgnt->activeAndEnabled()) TurnNavMesh(false, true);
}

void StageAIHandler::stopMoveToTargetPhycis() {
  stopMoveToTarget();
  if (navAgnt) TurnNavMesh(false, false);
}

void StageAIHandler::Warp(Vec3 position) {
  TurnNavMesh(true, false);
  if (navAgnt) navAgnt->warp(position);
}

float StageAIHandler::getMovingSpeed() const {
  if (extensionAI && extensionAI->isFirstAttack && buffHandler->getBuffExist(Unit::BUFF_KIND::BUFF_RUSH))
    return battleData->GetMovingSpeed() * rushFactor;
  return isReduceSpeed ? reduceSpeed : battleData->GetMovingSpeed();
}

void StageAIHandler::commandMoveTarget(const commands::Walk& walk) {
  if (!extensionAI || walk.speed < 0) return;

  const Vec3 destination = flattened(walk.to);
  object().setPosition(walk.from);
  aniHandler->SetRotation(lookAlong(groundDirection(walk.from, destination), object().rotation()));
  if (!isLineOut) aniHandler->playMove(walk.speed);  // a unit outside the fight only turns
  startMoveToTarget();
  if (!navAgnt) return;
  navAgnt->speed = walk.speed * unit->hero_move_range_value;
  navAgnt->setDestination(destination);
}

float StageAIHandler::checkCollision(Vec3 direction, float distance) const {
  const Ref<StageResourceManager> hub = battle::hub();
  const float halfWidth = aniHandler->colliderXSize / 2;
  // The cast starts half a width from the unit's position, on the side opposite to `direction`. On the other side, the
  // start could already lie beyond a wall.
  const Vec3 back = object().position() - normalized(direction) * halfWidth;
  for (const Hit& hit : sphereCast(back, halfWidth, direction, std::max(distance, 0.f)))
    if (hub && hub->CheckWall(hit.collider)) distance = std::min(distance, hit.distance - halfWidth);
  return std::max(distance, 0.f);
}

float StageAIHandler::GetReduceSpeed(float speed, float t) const {
  return engine::lerp(aniHandler->getMovingSpeed(speed), battleData->GetMovingSpeed(), t);
}

Sequence StageAIHandler::DirectMoveBeforeAttack(float speed, float maxDistance) {
  float t = 0;
  const auto ease = [&] {
    t += gameClock().frameTime / easingSeconds;
    reduceSpeed = GetReduceSpeed(speed, t);
  };

  isReduceSpeed = isSectionMove = isDirectMove = true;
  for (float walked = 0; isSectionMove && walked < maxDistance && !status->isDie();) {
    ease();
    const float step = speed * gameClock().frameTime;
    aniHandler->playDoMove(aniHandler->getMovingSpeed(speed));
    object().setPosition(object().position() + object().forward() * step);
    walked += step;
    co_await nextFrame();
  }
  isDirectMove = false;

  while (isReduceSpeed && t > 0 && t < 1 && !status->isDie()) {
    ease();
    co_await nextFrame();
  }
  isReduceSpeed = false;
}
