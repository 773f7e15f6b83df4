#include "battle/units/actor_state_skill.h"

#include <algorithm>
#include <array>
#include <cmath>

#include "battle/ai/stage_ai_handler.h"
#include "battle/boss/super_monster_controller.h"
#include "battle/buffs/stage_buff_handler.h"
#include "battle/chain/cinema_play.h"
#include "battle/commands/skill_commands.h"
#include "battle/fx/fx_effect_util.h"
#include "battle/loading/stage_resource_manager.h"
#include "battle/sound/sound_handler.h"
#include "battle/units/skill_message.h"
#include "battle/units/stage_animation_handler.h"
#include "battle/units/stage_unit_controller.h"
#include "data/player/hero_data.h"
#include "engine/scene/clock.h"

using namespace engine;
using PlayMode = StageAnimationHandler::PlayMode;

namespace {

constexpr int shoutsBelow = 10;
constexpr float frozenTime = 1.5f;        // real seconds for which the cut-scene holds a hero's last pose
constexpr float landingTime = 0.2f;       // real seconds in which the hero then comes down
constexpr float skippedTime = 1.1f;       // real seconds for the clip without a cut-scene, while the chains close
constexpr float skippedChainTime = 0.1f;  // seconds of game time, so that it lasts until the slow motion ends

void standAt(StageAnimationHandler& unit, Vec3 position) {
  unit.aihandler->stopMoveToTarget();
  unit.object().setPosition(position);
}

// Brings the hero down from the leap in which the chain skill's clip ends.
void land(const StageAnimationHandler& unit, float seconds) {
  if (unit.aniIdle) unit.anim->crossFade(unit.aniIdle->name, seconds, PlayMode::All);
}

void face(StageAnimationHandler& unit, const SceneObject& target) {
  unit.SetRotation(lookAlong(normalized(target.position() - unit.object().position()), unit.object().rotation()));
}

bool acts(const ClipEvent& event) {
  return std::ranges::any_of(std::array{"Damage", "Throw", "Buff"},
                             [&event](const char* word) { return event.name.find(word) != std::string::npos; });
}

}  // namespace

// ---- Skills that loop

// Repeats the clip `rounds` times. Once `endLoopSkill` is set, the loop lasts at most one clip length longer, counted
// from its last whole second.
Sequence StageAnimationHandler::loopSkill(Animation clip, float rounds) {
  isPlayLoopSkill = true;
  clip->wrap = Wrap::loop;
  float length = clip->length() * rounds;
  for (float t = 0; t < length; t += gameClock().frameTime) {
    if (endLoopSkill) length = std::min(length, std::floor(t) + clip->length());
    co_await nextFrame();
  }
}

void StageAnimationHandler::shortenLoopSkill() { endLoopSkill = endLoopSkill || isPlayLoopSkill; }

// Also removes the skill's buffs from all units, because they last only as long as the loop.
void StageAnimationHandler::finishLoopSkill(const Animation& clip) {
  clip->wrap = Wrap::once;
  isPlayLoopSkill = endLoopSkill = false;
  if (!resourcemanager) return;
  Units everybody;
  for (const GameObject& other : resourcemanager->unitController->getAll(true, everybody))
    if (const StageAIHandler* ai = StageAIHandler::of(other); ai && ai->buffHandler)
      ai->buffHandler->RemoveLoopSkillPassive(object());
}

void StageAnimationHandler::endSkill() {
  RemoveSkillRangeImage();
  isSkillOn = isLinkSkill = false;
}

// ---- Normal attacks

Sequence ActorStateSKILL0::OnEnter(const CommandParameters& list) {
  StageAnimationHandler& self = unit();
  Ref<ClipState> clip =
      animationIndex < std::ssize(self.aniSkills) ? self.aniSkills[std::size_t(animationIndex)] : self.aniSkillHard;
  if (!clip) clip = self.aniSkills[0];

  const auto attack = list.as<commands::Attack>();
  standAt(self, attack.place);
  if (const GameObject& target = attack.target.unit; target && !Unit::isObject(self.script->kind)) face(self, *target);
  const bool isRolled = GetState() != ActorState::SKILLHARD;  // SKILLHARD has no roll, and never shouts
  if (isRolled && attack.roll < shoutsBelow) self.soundHandler->Shout(*self.herodata);

  float length = 0;
  if (clip) {
    clip->speed = self.GetAttackSpeed();
    self.PlayAnimation(clip, PlayMode::All);
    soundSequence = self.start(self.PlaySkillSound(false));
    length = clip->length() / clip->speed;
  }
  co_await seconds(length);
  self.playIdleBattle();
}

// ---- The fixed and the selected skill

Sequence ActorStateSKILL_FIX::OnEnter(const CommandParameters& list) {
  StageAnimationHandler& self = unit();
  const HeroSkill& skill = self.script->GetSkill(self.GetSkillIndex(isFix()));
  animationState = self.GetSkillAnimation(isFix());
  offerSpecialPart(true);
  const auto cast = list.as<commands::Cast>();
  standAt(self, cast.place);

  if (!animationState || !aim(skill, cast.target.unit)) {
    self.endJoinSkill();
    co_await nextFrame();
  } else {
    begin(skill);
    if (skill.IsLoopSkill())
      co_await self.loopSkill(animationState, skill.Loop);
    else
      co_await seconds(animationState->length());
    SkillOff(true);
  }
  self.playIdleBattle();
}

void ActorStateSKILL_FIX::OnExit() {
  offerSpecialPart(false);
  soundSequence.stop();
  if (!isOff) SkillOff(gameClock().gameTime - aniStartTime > double(GetSkillFirstHitORBuffTime()));
}

// A super monster's special part can be hit only during the selected skill.
void ActorStateSKILL_FIX::offerSpecialPart(bool isOn) const {
  if (isFix() || unit().script->kind != Unit::KIND::SUPERMONSTER) return;
  if (const Ref<SuperMonsterController> boss = unit().object().get<SuperMonsterController>())
    boss->SetSpecialPartCollider(isOn);
}

// Turns the unit toward the target if the skill is for a single enemy; returns false if there is none. A command
// without a target names the first unit of the battle, so a unit of the own side doesn't count as a target.
bool ActorStateSKILL_FIX::aim(const HeroSkill& skill, const GameObject& target) const {
  if (skill.Target != HeroSkill::TARGET::ENEMY || skill.Type != HeroSkill::TYPE::NORMAL) return true;
  const StageAIHandler* enemy = StageAIHandler::of(target);
  if (!enemy || enemy->team == unit().aihandler->team) return false;
  face(unit(), *target);
  return true;
}

void ActorStateSKILL_FIX::begin(const HeroSkill& skill) {
  StageAnimationHandler& self = unit();
  isOff = false;
  self.beginSkill();
  self.SetSkillRangeImage(self.GetSkillIndex(isFix()));
  if (Unit::hasSkill3And4(self.script->kind) && self.resourcemanager)
    self.resourcemanager->skillmessage->makeMsg(self.object(), skill.SkillName);

  animationState->speed = 1;
  self.PlayAnimation(animationState, PlayMode::All);
  aniStartTime = gameClock().gameTime;
  if (skill.isActiveSkill()) self.CheckBuffGetCountEnemy();
  soundSequence = self.start(self.PlaySkillSound(skill.IsLoopSkill()));
}

void ActorStateSKILL_FIX::SkillOff(bool isSpent) {
  StageAnimationHandler& self = unit();
  isOff = true;
  if (self.isPlayLoopSkill) self.finishLoopSkill(animationState);
  self.endSkill();
  if (isSpent) self.aihandler->setSkillEnd(isFix());  // spends the battle points, except for a join skill
  self.endJoinSkill();
}

float ActorStateSKILL_FIX::GetSkillFirstHitORBuffTime() const {
  if (!animationState || !animationState->clip) return 0;
  const std::vector<ClipEvent>& events = animationState->clip->events;
  const auto first = std::ranges::find_if(events, acts);
  return first != events.end() ? first->time : animationState->length();
}

// ---- The chain skill

Sequence ActorStateSKILL_CHAIN::OnEnter(const CommandParameters& list) {
  StageAnimationHandler& self = unit();
  self.SetAnimationCullingType(ClipPlayer::Culling::always);
  const auto skill = list.as<Parameters>();
  standAt(self, skill.place);
  self.aihandler->target = skill.target;
  self.beginSkill();

  const Ref<ClipState> clip = self.aniSkills[StageUnitScript::chainSkill];
  if (clip) clip->wrap = Wrap::hold;
  if (!clip)
    co_await nextFrame();
  else if (skill.isInCutScene)
    co_await playInCutScene(clip);
  else
    co_await playSkipped(clip);
  skillOff();
}

void ActorStateSKILL_CHAIN::OnExit() {
  unit().endSkill();
  soundSequence.stop();
}

// Plays the clip at normal speed in spite of the slow motion, then at the battle's speed, so that the hero seems
// frozen.
Sequence ActorStateSKILL_CHAIN::playInCutScene(Ref<ClipState> clip) {
  StageAnimationHandler& self = unit();
  const HeroSkill& attack = self.script->GetSkill(0);
  const float slowMotion = FxEffectUtil::GetTimeScale(self.object());
  const Ref<CinemaPlay> cinema = FxEffectUtil::GetCinemaPlay();
  const auto setPace = [cinema](float speed, bool isFrozen) {
    if (!cinema) return;
    cinema->SetAnimationDataSpeed(CinemaPlay::ActorAnimation, speed);
    cinema->SetAnimationDataSpeed(CinemaPlay::ActorEffect, speed);
    isFrozen ? cinema->OnCinemaCameraFilter() : cinema->OffCinemaCameraFilter();
  };
  const auto setClipSpeed = [clip](float speed) {
    if (clip) clip->speed = speed;
  };

  if (attack.IsLoopSkill()) clip->wrap = Wrap::loop;
  setClipSpeed(1 / slowMotion);
  self.PlayAnimation(clip, PlayMode::All);
  if (cinema) cinema->AddAnimationData(CinemaPlay::ActorAnimation, setClipSpeed, clip->speed);
  soundSequence = self.start(self.PlaySkillSound(attack.IsLoopSkill()));
  if (self.resourcemanager)
    self.resourcemanager->skillmessage->makeMsgForChainSkill(*self.script, self.herodata->GetPassiveSkill().SkillName);
  const float length = clip->length() * (attack.IsLoopSkill() ? attack.Loop : 1);
  co_await seconds(length * slowMotion);

  setPace(1, true);
  co_await realSeconds(frozenTime);
  setPace(1 / slowMotion, false);
  land(self, landingTime * slowMotion);
  co_await realSeconds(landingTime);
}

Sequence ActorStateSKILL_CHAIN::playSkipped(Ref<ClipState> clip) {
  unit().ChangeAnimation(clip, PlayMode::SameLayer, 1);
  if (const Ref<CinemaPlay> cinema = FxEffectUtil::GetCinemaPlay()) cinema->OnCinemaCameraFilter();
  co_await nextFrame();  // the slow motion begins
  clip->speed = clip->length() / (skippedTime * FxEffectUtil::GetTimeScale(unit().object()));
  land(unit(), skippedChainTime);  // in game time, so that it is seen only after the slow motion
  co_await seconds(skippedChainTime);
}

void ActorStateSKILL_CHAIN::skillOff() {
  StageAnimationHandler& self = unit();
  self.playIdleBattle();
  self.SetDefaultAnimationCullingType();
  self.aihandler->findTarget();
}
