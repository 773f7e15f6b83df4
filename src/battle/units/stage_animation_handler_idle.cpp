// Waiting, walking, entrance and cheer, and queries about the current state.
#include <algorithm>

#include "battle/ai/stage_ai_handler.h"
#include "battle/commands/command_parameters.h"
#include "battle/numbers/stage_unit_status.h"
#include "battle/sound/sound_handler.h"
#include "battle/units/actor_states.h"
#include "battle/units/stage_animation_handler.h"
#include "engine/base/random.h"
#include "engine/scene/clock.h"

using namespace engine;
using enum ActorState;
using PlayMode = StageAnimationHandler::PlayMode;

namespace {

constexpr float searchInterval = 2;  // seconds between two chances to look about
constexpr float searchChance = 0.5f;

Sequence lookAbout(StageAnimationHandler& unit) {
  while (true) {
    co_await seconds(searchInterval);
    if (randomFloat() >= searchChance) continue;
    unit.PlayAnimation(unit.aniSearch, PlayMode::All);
    co_await seconds(unit.aniSearch->length());
    unit.ChangeAnimation(unit.aniIdle, PlayMode::All, 1);
  }
}

}  // namespace

void StageAnimationHandler::SetIdleStateInEvent() {
  if (GetNowState() == COME) return;
  if (aihandler) aihandler->stopMoveToTarget();
  playIdle();
}

void StageAnimationHandler::playMove(float speed) {
  if (!debuffMove) playDoMove(speed);
}

void StageAnimationHandler::playDoMove(float speed) { SetState(MOVE, ActorStateMOVE::Parameters{speed}); }

float StageAnimationHandler::playCome(float time) {
  if (!aniCome) return 0;
  if (time <= 0) time = aniCome->length();
  SetAnimationCullingType(ClipPlayer::Culling::always);
  after(time, &StageAnimationHandler::SetDefaultAnimationCullingType);
  SetState(COME, ActorStateCOME::Parameters{.speed = time > 0 ? aniCome->length() / time : 1});
  return time;
}

float StageAnimationHandler::playComeScale(float time) {
  if (!aniCome) return 0;
  if (aihandler) aihandler->stopMoveToTarget();
  if (const Vec3 scale = object().localScale(); scale != Vec3(0)) {
    object().setLocalScale(Vec3(0));
    // A delayed call instead of a sequence, because a unit that is hidden meanwhile must get its size back, too.
    after(0, [this, scale] {
      if (object().localScale() != Vec3(0)) return;  // a body change has taken over
      object().setLocalScale(scale);
      setColliderSize();
    });
  }
  return playCome(time);
}

void StageAnimationHandler::playComeLoop() {
  if (aniCome) SetState(COME, ActorStateCOME::Parameters{.loops = true});
}

float StageAnimationHandler::GetCheerTime() const {
  const float voice = soundHandler ? soundHandler->cheerLength(*herodata) : 0;  // seconds of real time
  return std::max(aniCheer ? aniCheer->length() : 0, voice * gameClock().timeScale);
}

bool StageAnimationHandler::CanUpateAIInState() const { return isOneOf(GetNowState(), INIT, IDLE, MOVE, IDLE_BATTLE); }

bool StageAnimationHandler::CheckPlayingAttackAndSkill() const {
  return isOneOf(GetNowState(), SKILL0, SKILL1, SKILL2, SKILLHARD, SKILL_FIX, SKILL_SELECT, SKILL_CHAIN);
}

bool StageAnimationHandler::checkCommonConditionInState() const {
  return !isOneOf(GetNowState(), DEATH, DEATH_DEALY, REVIVAL, ESCAPE);
}

bool StageAnimationHandler::IsSecetionMoveableInState() const {
  return CanUpateAIInState() || isOneOf(GetNowState(), DAMAGE, CHEER, DEATH, REVIVAL);
}

bool StageAnimationHandler::IsSectionMoveable() const {
  if (GetNowState() == REVIVAL) return false;
  return (status && status->isDie()) || (!isDebuffMove() && IsSecetionMoveableInState());
}

void ActorStateIDLE::Enter(const CommandParameters&) { unit().ChangeAnimation(unit().aniIdle, PlayMode::All, 1); }

Sequence ActorStateIDLE_BATTLE::OnEnter(const CommandParameters&) {
  if (!unit().aniSearch) return {};
  return lookAbout(unit());
}

void ActorStateMOVE::Enter(const CommandParameters& list) {
  unit().ChangeAnimation(unit().aniMove, PlayMode::All, list.as<Parameters>().speed);
}

void ActorStateCOME::Enter(const CommandParameters& list) {
  StageAnimationHandler& own = unit();
  if (own.soundHandler) own.soundHandler->Come(*own.herodata);
  if (!own.aniCome) return;
  const auto entrance = list.size() > 0 ? list.as<Parameters>() : Parameters();
  own.aniCome->speed = entrance.speed;
  own.aniCome->wrap = entrance.loops ? Wrap::loop : Wrap::once;
  own.PlayAnimation(own.aniCome, PlayMode::All);
}

void ActorStateCHEER::Enter(const CommandParameters&) {
  if (unit().aniCheer) unit().aniCheer->speed = 1;
  unit().PlayAnimation(unit().aniCheer, PlayMode::All);
  if (unit().soundHandler) unit().soundHandler->Cheer(*unit().herodata);
}

Sequence ActorStateCHEER::OnEnter(const CommandParameters&) {
  co_await seconds(unit().GetCheerTime());
  unit().playIdle();
}
