#include "battle/ai/default_ai.h"

#include "battle/ai/stage_ai_handler.h"
#include "battle/buffs/stage_buff_handler.h"
#include "battle/numbers/stage_unit_status.h"
#include "battle/units/skill_message.h"
#include "battle/units/stage_animation_handler.h"
#include "core/tables/lang.h"
#include "data/tables/buff_kind.h"
#include "data/tables/stage_unit_script.h"
#include "engine/base/random.h"
#include "engine/physics/nav_agent.h"

using namespace engine;

REGISTER(DefaultAI)

void DefaultAI::CreateNavMesh(NavAgent& agent) {
  agent.angularSpeed = 270;
  agent.radius = 0.8f;
}

void DefaultAI::DoPattern(const PatternScript& pattern) {
  if (!ensureTarget(pattern) || aiHandler->isSuperMonsterPart) return;
  if (pattern.action != PatternScript::ACTION::NORMAL_ATTACK) return repairIdle();
  if (aniHandler->isChangeSkillWait || trySkill()) return;
  if (targetDistance() <= aiHandler->unit->GetAttackRange())
    attack();
  else
    chase();
}

// Returns whether the unit has decided: to use a skill or, by chance, to begin a burst of attacks instead.
bool DefaultAI::trySkill() {
  if (aiHandler->isChanceNormalAtk) return false;
  bool isFix = true;
  if (!SkillMessage::isSkillPlayOK(*aiHandler, *aniHandler, isFix)) return false;
  aiHandler->isChanceNormalAtk = isChanceNormalAtkPlayOK();
  if (aiHandler->isChanceNormalAtk) return true;
  playSkill(isFix);
  aiHandler->OffSectionMove();
  aiHandler->OffReduceSpeed();
  return true;
}

void DefaultAI::attack() {
  aiHandler->OffSectionMove();
  aiHandler->OffReduceSpeed();
  aiHandler->stopMoveToTarget();
  if (coPlayChanceNormalAtk.running()) return;
  if (aiHandler->isChanceNormalAtk || isChanceNormalAtkPlayOK())
    busyWith = coPlayChanceNormalAtk = start(playChanceNormalAtk());
  else if (mayStrike())
    attackTarget(aniHandler->GetRandomNormalIndex());
}

void DefaultAI::chase() {
  if (!IsUpdateOK() || coPlayChanceNormalAtk.running() || !isValid(aiHandler->target)) return;
  aiHandler->OffSectionMove();
  approach();
  repairIdle();
}

void DefaultAI::repairIdle() {
  const bool stands = isOneOf(aniHandler->GetNowState(), ActorState::IDLE, ActorState::IDLE_BATTLE);
  if (stands || (aniHandler->anim && !aniHandler->anim->isPlaying())) aniHandler->playIdleBattle();
}

float DefaultAI::CommonAttack(int skillIndex) {
  const StageAIHandler* other = StageAIHandler::of(aiHandler->target);
  if (!other || (other->status->isDie() && !coPlayChanceNormalAtk.running())) return 0;
  return IExtensionAIHandler::CommonAttack(skillIndex == 1 || skillIndex == 2 ? skillIndex : 0);
}

bool DefaultAI::isChanceNormalAtkPlayOK() const {
  const float chance = buffHandler->getBuffValue(Unit::BUFF_KIND::BUFF_CHANCE_NORMAL_ATK);
  return chance > 0 && chance > float(randomInt(0, 100));
}

Sequence DefaultAI::playChanceNormalAtk() {
  aiHandler->isChanceNormalAtk = true;
  beforeTarget = aiHandler->target;
  aniHandler->SetBuffText(BuffTextManager::TEXT_TYPE::BUFF, Lang::MSG("CHANCE_NORMAL_ATK"));
  for (int i = 0; i < buffHandler->chanceAtkCount; ++i) {
    // An attack that is sent while the state of the previous one still runs would be refused.
    co_await until([this] { return !aniHandler->CheckPlayingAttackAndSkill(); });
    if (unitStatus->isDie() || aniHandler->isDebuffAttack()) break;
    co_await seconds(CommonAttack(aniHandler->GetRandomNormalIndex()));
  }
  aiHandler->isChanceNormalAtk = false;
}

void DefaultAI::GetSkillTarget(const HeroSkill& skill, Units& targets, bool isInclueHide) {
  if (!aniHandler->isJoinSkill) return IExtensionAIHandler::GetSkillTarget(skill, targets, isInclueHide);
  if (const GameObject joined = aniHandler->getJoinTarget()) targets.push_back(joined);
}

void DefaultAI::getDamageTarget(Units& targets) {
  const ActorState state = aniHandler->GetNowState();
  if (isOneOf(state, ActorState::SKILL_FIX, ActorState::SKILL_SELECT))
    return GetSkillTarget(*aniHandler->GetCurrentSkill(), targets, true);
  if (aiHandler->target && (state == ActorState::SKILL_CHAIN || targetDistance() <= aiHandler->unit->GetAttackRange()))
    targets.push_back(aiHandler->target);
}
