// Attacks and skills, from the AI's decision to the command, and queries about the current one.
#include <algorithm>

#include "battle/ai/skill_range_manager.h"
#include "battle/ai/stage_ai_handler.h"
#include "battle/buffs/stage_buff_handler.h"
#include "battle/commands/skill_commands.h"
#include "battle/loading/stage_resource_manager.h"
#include "battle/numbers/hero_battle_data.h"
#include "battle/numbers/stage_unit_status.h"
#include "battle/sound/sound_handler.h"
#include "battle/units/actor_state_skill.h"
#include "battle/units/stage_animation_handler.h"
#include "data/player/hero_data.h"
#include "data/tables/buff_kind.h"
#include "engine/base/number.h"
#include "engine/base/random.h"

using namespace engine;
using enum StageUnitScript::SkillIndex;
using BUFF_KIND = Unit::BUFF_KIND;

namespace {

constexpr Command::Type normalAttacks[] = {Command::commandPlaySkill0, Command::commandPlaySkill1,
                                           Command::commandPlaySkill2};

void begin(StageAnimationHandler& unit, ActorState state, const commands::Cast& cast) {
  unit.SetState(state, {cast.place, cast.target.unit});
}

BUFF_KIND widthBuffOf(HeroSkill::TYPE shape) {
  switch (shape) {
    case HeroSkill::TYPE::LINE: return BUFF_KIND::BUFF_SKILL_TYPE1_RANGE;
    case HeroSkill::TYPE::FAN: return BUFF_KIND::BUFF_SKILL_TYPE2_RANGE;
    case HeroSkill::TYPE::CIRCLE: return BUFF_KIND::BUFF_SKILL_TYPE3_RANGE;
    default: return BUFF_KIND::NONE;
  }
}

BUFF_KIND reachBuffOf(HeroSkill::TYPE shape) {
  switch (shape) {
    case HeroSkill::TYPE::LINE: return BUFF_KIND::BUFF_SKILL_TYPE1_DISTANCE;
    case HeroSkill::TYPE::FAN: return BUFF_KIND::BUFF_SKILL_TYPE2_DISTANCE;
    default: return BUFF_KIND::NONE;
  }
}

float bonus(const Ref<StageBuffHandler>& buffs, BUFF_KIND kind) {
  return buffs && kind != BUFF_KIND::NONE ? buffs->getBuffValue(kind) : 0;
}

}  // namespace

int StageAnimationHandler::GetRandomNormalIndex() {
  const int count = int(enableNormalSkills.size());
  if (count == 0) return 0;
  if (!script->IsSequenceAttack()) return enableNormalSkills[std::size_t(randomInt(0, count))];
  beforeNormalIndex = (beforeNormalIndex + 1) % count;
  return enableNormalSkills[std::size_t(beforeNormalIndex)];
}

float StageAnimationHandler::playNormalSkill(int index, const Actor& target) {
  const Animation clip = aniSkills[std::size_t(index)] ? aniSkills[std::size_t(index)] : aniSkills[0];
  const float seconds = clip ? clip->length() / GetAttackSpeed() : 0;
  Command::send(object(), normalAttacks[index],
                commands::Attack{.place = object().position(), .target = target, .roll = randomInt(0, 100)});
  return seconds;
}

float StageAnimationHandler::playSKillHard(const Actor& target) {
  const Animation clip = aniSkillHard ? aniSkillHard : aniSkills[0];
  const float seconds = clip ? clip->length() / GetAttackSpeed() : 0;
  Command::send(object(), Command::commandPlaySkillHard,
                commands::Cast{.place = object().position(), .target = target});
  return seconds;
}

float StageAnimationHandler::GetAttackSpeed() const {
  return battleData->GetBaseATKSpeed() * float(buffHandler ? buffHandler->GetChanceAtkSpeed() : 1);
}

void StageAnimationHandler::endAttack() {
  if (GetSkillAnimation(true) || GetSkillAnimation(false)) addBattlePoint();
  if (!script->IsMelee()) addAttackCount();
}

void StageAnimationHandler::addAttackCount() {
  ++attackCount;
  if (CheckStartEscape()) SetState(ActorState::ESCAPE);
}

bool StageAnimationHandler::isSkillOK(bool isFix) const {
  return (isFix ? enableFixSkill() : enableSelectSkill()) && script->GetSkill(GetSkillIndex(isFix)).isAutoActiveSkill();
}

bool StageAnimationHandler::enableFixSkill() const { return fixPoints.areFull() && GetSkillAnimation(true); }

bool StageAnimationHandler::enableSelectSkill() const {
  if (!selectPoints.areFull() || !GetSkillAnimation(false)) return false;
  return !Unit::isHeroDirectionKind(script->kind) || herodata->Rank >= StageUnitScript::REQ_RANK_ADDITIONAL_SKILL1;
}

void StageAnimationHandler::PlayCommonSkill(int index, const commands::Attack& attack) {
  constexpr ActorState attacks[] = {ActorState::SKILL0, ActorState::SKILL1, ActorState::SKILL2};
  SetState(attacks[index], {attack.place, attack.target.unit, attack.roll});
}

void StageAnimationHandler::commandPlaySkill3(const commands::Cast& cast) { begin(*this, ActorState::SKILL_FIX, cast); }
void StageAnimationHandler::commandPlaySkill4(const commands::Cast& cast) {
  begin(*this, ActorState::SKILL_SELECT, cast);
}
void StageAnimationHandler::commandPlaySkillHard(const commands::Cast& cast) {
  begin(*this, ActorState::SKILLHARD, cast);
}

void StageAnimationHandler::playActiveSKill(bool isFix) {
  if (!GetSkillAnimation(isFix)) return;
  ++status->dmgStat->skillUseCount;
  Actor target = aihandler->target;
  if (StageAIHandler::IsMostFarTargetSkill(script->GetSkill(GetSkillIndex(isFix)))) {
    target = aihandler->GetMostFarTarget();
    if (!target && isFix) return;
  }
  Command::send(object(), isFix ? Command::commandPlaySkill3 : Command::commandPlaySkill4,
                commands::Cast{.place = object().position(), .target = target});
}

void StageAnimationHandler::playChangeSkill(bool isFix) { start(changeSkill(isFix)); }

Sequence StageAnimationHandler::changeSkill(bool isFix) {
  isChangeSkillWait = true;
  co_await until([this] { return !CheckPlayingAttackAndSkill(); });
  playActiveSKill(isFix);
  isChangeSkillWait = false;
}

void StageAnimationHandler::playJoinSkill(bool isFix, const Actor& caster, const Units& targets) {
  const ActorState cast = isFix ? ActorState::SKILL_FIX : ActorState::SKILL_SELECT;
  if (targets.empty() || !IsTransition(cast)) return;
  isLinkSkill = isLinkUnit(caster, isFix);
  isJoinSkill = true;
  joinTarget = targets[std::size_t(randomInt(0, int(targets.size())))];
  playActiveSKill(isFix);
  // If the skill hasn't begun, these flags would make the unit's next own skill free, and aim it at this target.
  if (GetNowState() != cast) isJoinSkill = isLinkSkill = false;
}

bool StageAnimationHandler::isLinkUnit(const Actor& caster, bool isFix) const {
  const Ref<StageUnitStatus> other = caster ? caster->get<StageUnitStatus>() : nullptr;
  if (!other || !other->getUnit()) return false;
  return std::ranges::any_of(script->GetSkill(GetSkillIndex(isFix)).LinkUnits,
                             [id = other->getUnit()->id](const std::string& link) { return parseInt(link) == id; });
}

float StageAnimationHandler::PlayChainSkill(const CommandParameters& p) {
  if (!aniSkills[chainSkill]) return 0;
  SetState(ActorState::SKILL_CHAIN, p);
  return aniSkills[chainSkill]->length();
}

int StageAnimationHandler::GetSkillIndex(bool isFix) const {
  if (isFix) return fixedSkill;
  return herodata ? herodata->GetAdditionalSkillIndexWithDef() : additionalSkill1;
}

std::optional<int> StageAnimationHandler::playedSkillIndex() const {
  switch (GetNowState()) {
    case ActorState::SKILL0: return 0;
    case ActorState::SKILL1: return 1;
    case ActorState::SKILL2: return 2;
    case ActorState::SKILL_FIX: return GetSkillIndex(true);
    case ActorState::SKILL_SELECT: return GetSkillIndex(false);
    case ActorState::SKILL_CHAIN: return chainSkill;
    default: return {};
  }
}

const HeroSkill* StageAnimationHandler::GetCurrentSkill() const {
  const std::optional<int> index = playedSkillIndex();
  return index && script ? &script->GetSkill(*index) : nullptr;
}

StageAnimationHandler::Animation StageAnimationHandler::GetCurrentSkillAnimation() const {
  const std::optional<int> index = playedSkillIndex();
  return index ? aniSkills[std::size_t(*index)] : nullptr;
}

Sequence StageAnimationHandler::PlaySkillSound(bool isLoop) {
  const int soundNo = GetCurrentSkillAnimationIndex();
  do {
    const float length = soundHandler->Skill(*herodata, soundNo);
    if (length <= 0 || !isLoop || !isSkillOn) break;
    co_await seconds(length);
  } while (isSkillOn);
}

float StageAnimationHandler::GetSkillValue1(int index) const {
  const HeroSkill& skill = script->GetSkill(index);
  return index < fixedSkill ? skill.Value1 : GetSkillValue1(skill);
}

float StageAnimationHandler::GetSkillValue2(int index) const {
  const HeroSkill& skill = script->GetSkill(index);
  return index < fixedSkill ? skill.Value2 : GetSkillValue2(skill);
}

float StageAnimationHandler::GetSkillValue1(const HeroSkill& skill) const {
  return skill.Value1 + bonus(buffHandler, widthBuffOf(skill.Type));
}

float StageAnimationHandler::GetSkillValue2(const HeroSkill& skill) const {
  return skill.Value2 + bonus(buffHandler, reachBuffOf(skill.Type));
}

void StageAnimationHandler::SetSkillRangeImage(int skillIndex) {
  if (!resourcemanager || !resourcemanager->skillrangemanager) return;
  resourcemanager->skillrangemanager->SetRange(object(), GetEulerY(), script->GetSkill(skillIndex).Type,
                                               GetSkillValue1(skillIndex), GetSkillValue2(skillIndex));
}

void StageAnimationHandler::RemoveSkillRangeImage() {
  if (resourcemanager && resourcemanager->skillrangemanager) resourcemanager->skillrangemanager->RemoveRange(object());
}
