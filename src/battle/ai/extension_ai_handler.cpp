#include "battle/ai/extension_ai_handler.h"

#include "battle/ai/battle_target_manager.h"
#include "battle/ai/stage_ai_handler.h"
#include "battle/commands/movement_commands.h"
#include "battle/flow/current_battle.h"
#include "battle/flow/stage_play_controller.h"
#include "battle/numbers/stage_unit_status.h"
#include "battle/units/skill_message.h"
#include "battle/units/stage_animation_handler.h"
#include "data/tables/stage_unit_script.h"
#include "engine/scene/clock.h"

using namespace engine;

REGISTER(IExtensionAIHandler)

namespace {

constexpr double moveInterval = 1;  // seconds between two move commands toward the same target

}  // namespace

void IExtensionAIHandler::Init(const Ref<StageAIHandler>& ai, const Ref<StageAnimationHandler>& ani,
                               const Ref<StageBuffHandler>& buffs, const Ref<StageUnitStatus>& status) {
  aiHandler = ai;
  aniHandler = ani;
  buffHandler = buffs;
  unitStatus = status;
}

bool IExtensionAIHandler::isValid(const GameObject& unit) {
  const StageAIHandler* ai = StageAIHandler::of(unit);
  return ai && unit->active() && !ai->status->isDie();
}

GameObject IExtensionAIHandler::CheckTarget(PatternScript::TARGET rule) {
  return battle::targets() ? battle::targets()->getNormalTarget(object(), rule) : nullptr;
}

bool IExtensionAIHandler::ensureTarget(const PatternScript& pattern) {
  StageAIHandler& ai = *aiHandler;
  if (!isValid(ai.target)) {
    ai.findTarget(pattern.target);
    ai.stopMoveToTarget();
  }
  if (ai.isProvoked() && !ai.isInteractionMode) ai.nextTarget = aniHandler->provokeTarget;
  if (isValid(ai.nextTarget)) ai.setTarget(std::exchange(ai.nextTarget, nullptr));
  if (ai.target) return true;
  if (!battle::play()->CheckPlaySection() && !ai.isDirectMove) aniHandler->playIdleBattle();
  return false;
}

float IExtensionAIHandler::targetDistance() const {
  const Ref<StageAnimationHandler> other = aiHandler->GetTargetAnimationHandler();
  return other ? aniHandler->GetDistance(*other) : 0;
}

void IExtensionAIHandler::GetSkillTarget(const HeroSkill& skill, Units& targets, bool isInclueHide) {
  if (skill.Target == HeroSkill::TARGET::ENEMY && skill.Type == HeroSkill::TYPE::NORMAL) {
    const StageAIHandler* other = StageAIHandler::of(aiHandler->target);
    if (other && !other->status->isDie() && targetDistance() <= skill.Value2) targets.push_back(aiHandler->target);
  } else if (const Ref<BattleTargetManager> manager = battle::targets()) {
    manager->getSkillTarget(aniHandler->getSkillPart(), aniHandler->GetSkillDirection(), skill, targets, *aniHandler,
                            isInclueHide);
  }
}

void IExtensionAIHandler::playSkill(bool isFix) {
  aniHandler->playActiveSKill(isFix);
  SkillMessage::addJoinSkillToTeam(object(), isFix);
}

float IExtensionAIHandler::CommonAttack(int skillIndex) {
  const bool aimsFar = StageAIHandler::IsMostFarTargetSkill(aiHandler->unit->GetSkill(skillIndex));
  const GameObject aim = aimsFar ? aiHandler->GetMostFarTarget() : aiHandler->target;
  return skillIndex >= 0 && skillIndex <= 2 ? aniHandler->playNormalSkill(skillIndex, aim) : 0;
}

bool IExtensionAIHandler::mayStrike() const {
  return isValid(aiHandler->target) && !aniHandler->CheckPlayingAttackAndSkill() && object().active();
}

void IExtensionAIHandler::attackTarget(int skillIndex) {
  beforeTarget = aiHandler->target;
  startAttack(skillIndex);
  isFirstAttack = false;
}

void IExtensionAIHandler::startAttack(int skillIndex) { busyWith = start(CloseRangeImage(CommonAttack(skillIndex))); }

Sequence IExtensionAIHandler::CloseRangeImage(float duration) {
  co_await seconds(duration);
  aniHandler->endAttack();
}

bool IExtensionAIHandler::IsUpdateOK() const {
  if (aniHandler->isPushing) return false;
  return isTargetChange || gameClock().gameTime - lastTimeMove > moveInterval;
}

void IExtensionAIHandler::approach() {
  Command::send(object(), commands::Walk{.speed = aiHandler->getMovingSpeed(),
                                         .to = aiHandler->target->position(),
                                         .from = object().position()});
  lastTimeMove = gameClock().gameTime;
  isTargetChange = false;
}
