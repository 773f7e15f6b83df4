#include "battle/boss/summon_ai.h"

#include <array>
#include <cmath>

#include "battle/ai/battle_target_manager.h"
#include "battle/ai/stage_ai_handler.h"
#include "battle/boss/super_monster_controller.h"
#include "battle/commands/movement_commands.h"
#include "battle/numbers/stage_unit_status.h"
#include "battle/terrain/destruction_object_handler.h"
#include "battle/units/ground.h"
#include "battle/units/skill_message.h"
#include "battle/units/stage_animation_handler.h"
#include "data/player/hero_data.h"
#include "engine/base/random.h"
#include "engine/physics/body.h"
#include "engine/physics/nav_agent.h"
#include "engine/scene/clock.h"

using namespace engine;

REGISTER(ManualSummonAI)
REGISTER(CommonSummonAI)
REGISTER(StatueSummonAI)

namespace {

constexpr std::array turnAngles{45, 90, 135, 180, -45, -90, -135};  // from RIGHT_45 to LEFT_135
constexpr float shortestWalk = 0.1f;                                // seconds

bool isSkill(SummonScript::PATTERN pattern) {
  return pattern >= SummonScript::SKILL_0 && pattern <= SummonScript::SKILL_RANDOM;
}

bool isTurn(SummonScript::PATTERN pattern) {
  return pattern >= SummonScript::RIGHT_45 && pattern <= SummonScript::LEFT_135;
}

bool isCharge(SummonScript::PATTERN pattern, const HeroData& boss) {
  return (pattern == SummonScript::SKILL_FIX && boss.GetFixedSkill().IsChargeOrCollisionSkill()) ||
         (pattern == SummonScript::SKILL_SELECT && boss.GetSelectedSkill().IsChargeOrCollisionSkill());
}

// Returns the distance from `from` along `direction` (of unit length) to the edge of the arena; 0 or less if that line
// doesn't leave it.
float wayToEdge(Vec3 from, Vec3 direction) {
  const float along = engine::dot(from, direction);
  const float square = along * along - lengthSquared(from) + ManualSummonAI::radius * ManualSummonAI::radius;
  return square < 0 ? 0 : std::sqrt(square) - along;
}

}  // namespace

// ---- ManualSummonAI

void ManualSummonAI::CreateNavMesh(NavAgent& agent) {
  agent.angularSpeed = agent.speed = 0;
  agent.priority = 0;
  if (const Ref<Body> body = object().get<Body>()) body->mass = 1000;
  aiHandler->ScalingNavMesh();
}

void ManualSummonAI::StartAI() {
  supermonsterController = object().get<SuperMonsterController>();
  supermonsterController->Init(aiHandler->unit->id);
  supermonsterController->StartPartsAI();
}

void ManualSummonAI::DoPattern(const PatternScript& pattern) {
  if (!IsPatternPlayOK()) return;
  aiHandler->findTarget(pattern.target);
  PlayPattern(GetCurrentPattern());
}

bool ManualSummonAI::IsPatternPlayOK() const {
  return aniHandler->GetNowState() != ActorState::MOVE && !aniHandler->IsPlayKnock() && !coPlayMove.running();
}

SummonScript::PATTERN ManualSummonAI::GetCurrentPattern() const {
  return addMove ? SummonScript::MOVE : supermonsterController->GetCurrentPattern(currentPatternIndex);
}

void ManualSummonAI::PlayPattern(SummonScript::PATTERN pattern) {
  if (pattern == SummonScript::MOVE) return SendCommandManualMove();
  if (isTurn(pattern)) SendPlayTurn(pattern);
  if (isSkill(pattern)) PlaySkill(pattern);
  addMove = isCharge(pattern, *unitStatus->herodata);
  ++currentPatternIndex;
}

void ManualSummonAI::PlaySkill(SummonScript::PATTERN pattern) {
  if (pattern == SummonScript::SKILL_FIX || pattern == SummonScript::SKILL_SELECT)
    return playSkill(pattern == SummonScript::SKILL_FIX);
  const int index = pattern == SummonScript::SKILL_RANDOM ? GetRandomSkillIndex() : int(pattern);
  if (index >= 0 && supermonsterController->IsSKiilPartOK(index)) startAttack(index);
}

int ManualSummonAI::GetRandomSkillIndex() const {
  std::array indices{0, 1, 2};
  engine::shuffle(indices);
  for (const int index : indices)
    if (supermonsterController->IsSKiilPartOK(index)) return index;
  return -1;
}

void ManualSummonAI::SendPlayTurn(SummonScript::PATTERN pattern) const {
  Command::send(object(), commands::Turn{turnAngles.at(std::size_t(pattern - SummonScript::RIGHT_45))});
}

void ManualSummonAI::PlayTurn(const commands::Turn& turn) {
  if (std::ranges::find(turnAngles, turn.degrees) != turnAngles.end())
    aniHandler->SetState(ActorState::SUMMON_TURN, turn);
}

// At the edge and facing outwards the boss can't walk. The pattern then counts as done, or the boss would stand there
// forever.
void ManualSummonAI::SendCommandManualMove() {
  const Vec3 from = flattened(object().position()), direction = normalized(flattened(object().forward()));
  const float speed = aniHandler->getMovingDistance();
  const float time = speed > 0 ? wayToEdge(from, direction) / speed : 0;
  if (time < shortestWalk) return endMove();
  Command::send(object(), commands::ManualMove{.from = from, .direction = direction, .time = time});
}

void ManualSummonAI::commandManualMove(const commands::ManualMove& move) {
  coPlayMove.stop();
  object().setPosition(move.from);
  coPlayMove = start(PlayMove(normalized(move.direction), move.time));
}

Sequence ManualSummonAI::PlayMove(Vec3 direction, float time) {
  const Vec3 from = object().position();
  const Vec3 to = from + direction * std::min(aniHandler->getMovingDistance() * time, 4 * radius);
  for (float walked = 0; walked < time;) {
    if (unitStatus->isDie()) co_return;
    if (!aniHandler->IsPlayKnock()) {
      walked += gameClock().frameTime;
      object().setPosition(engine::lerp(from, to, walked / time));
      aniHandler->playDoMove(aiHandler->getMovingSpeed());
    }
    co_await nextFrame();
  }
  while (aniHandler->IsPlayKnock()) co_await nextFrame();
  aniHandler->playIdleBattle();
  endMove();
}

void ManualSummonAI::endMove() {
  if (!std::exchange(addMove, false)) ++currentPatternIndex;
}

void ManualSummonAI::getDamageTarget(Units& targets) {
  const HeroSkill* skill = aniHandler->GetCurrentSkill();
  if (!skill) return;
  GetSkillTarget(*skill, targets, true);
  if (supermonsterController) PlayDestructionObject(*skill);
}

void ManualSummonAI::PlayDestructionObject(const HeroSkill& skill) const {
  std::erase_if(supermonsterController->destructionObjs, [](const GameObject& prop) { return !prop; });
  Units destObjs;
  BattleTargetManager::getRangeList(aniHandler->getSkillPart(), supermonsterController->destructionObjs,
                                    aniHandler->GetSkillDirection(), skill.Type, aniHandler->GetSkillValue1(skill),
                                    aniHandler->GetSkillValue2(skill), destObjs);
  for (const GameObject& prop : destObjs)
    if (const Ref<DestructionObjectHandler> handler = prop->get<DestructionObjectHandler>()) handler->PlayDeath();
}

// ---- CommonSummonAI

void CommonSummonAI::DoPattern(const PatternScript& pattern) {
  if (!ensureTarget(pattern)) return;
  if (pattern.action != PatternScript::ACTION::NORMAL_ATTACK || aniHandler->isChangeSkillWait) return;
  if (bool isFix = true; SkillMessage::isSkillPlayOK(*aiHandler, *aniHandler, isFix)) return playSkill(isFix);

  if (skillIndex < 0) skillIndex = GetSkillIndex(GetCurrentPattern());
  const int measured = std::max(skillIndex, 0);
  if (targetDistance() > aniHandler->getAttackDistance(&aiHandler->unit->GetSkill(measured), measured)) {
    if (IsUpdateOK() && isValid(aiHandler->target)) approach();
    return;
  }
  aiHandler->stopMoveToTarget();
  if (!mayStrike()) return;
  attackTarget(std::exchange(skillIndex, -1));
  ++currentPatternIndex;
}

int CommonSummonAI::GetSkillIndex(SummonScript::PATTERN pattern) const {
  if (pattern == SummonScript::SKILL_RANDOM) return GetRandomSkillIndex();
  return pattern == SummonScript::SKILL_1 || pattern == SummonScript::SKILL_2 ? int(pattern) : 0;
}

// ---- StatueSummonAI

void StatueSummonAI::DoPattern(const PatternScript& pattern) {
  if (!isValid(aiHandler->target)) aiHandler->findTarget(pattern.target);
  if (bool isFix = true; SkillMessage::isSkillPlayOK(*aiHandler, *aniHandler, isFix)) return playSkill(isFix);
  if (isSkill(GetCurrentPattern())) PlaySkill(GetCurrentPattern());
  ++currentPatternIndex;
}
