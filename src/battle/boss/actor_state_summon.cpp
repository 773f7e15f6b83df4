#include "battle/boss/actor_state_summon.h"

#include "battle/ai/stage_ai_handler.h"
#include "battle/commands/movement_commands.h"
#include "battle/commands/skill_commands.h"
#include "battle/units/ground.h"
#include "battle/units/stage_animation_handler.h"
#include "data/tables/stage_unit_script.h"
#include "data/tables/summon_script.h"

using namespace engine;
using PlayMode = StageAnimationHandler::PlayMode;

namespace {

constexpr int turnStep = 45;

void faceIfChaser(StageAnimationHandler& boss, const GameObject& target) {
  const TableRow<SummonScript> summon = SummonScript::GET(boss.script->id);
  if (!target || !summon || summon->kind != SummonScript::COMMON_TYPE) return;
  boss.SetRotation(lookAlong(groundDirection(boss.object().position(), target->position()), boss.object().rotation()));
}

Ref<ClipState> turnClip(const StageAnimationHandler& boss, int angle) {
  const std::vector<Ref<ClipState>>& clips = angle < 0 ? boss.aniLeftTurn : boss.aniRightTurn;
  const auto index = std::size_t(std::abs(angle / turnStep) - 1);
  return index < clips.size() ? clips[index] : nullptr;
}

}  // namespace

Sequence ActorStateSUMMON_SKILL0::OnEnter(const CommandParameters& list) {
  StageAnimationHandler& boss = unit();
  const HeroSkill& skill = boss.script->GetSkill(animationIndex);
  const Ref<ClipState> clip = boss.aniSkills[std::size_t(animationIndex)];
  boss.aihandler->stopMoveToTarget();
  const auto attack = list.as<commands::Attack>();
  boss.object().setPosition(attack.place);
  faceIfChaser(boss, attack.target.unit);

  const bool needsTarget = skill.Target == HeroSkill::TARGET::ENEMY && skill.Type == HeroSkill::TYPE::NORMAL;
  if (!clip || (needsTarget && !boss.aihandler->target)) {
    co_await nextFrame();
  } else {
    boss.SetSkillRangeImage(animationIndex);
    boss.beginSkill();
    clip->speed = 1;
    boss.PlayAnimation(clip, PlayMode::All);
    soundSequence = boss.start(boss.PlaySkillSound(skill.IsLoopSkill()));
    if (skill.IsLoopSkill())
      co_await boss.loopSkill(clip, skill.Loop);
    else
      co_await seconds(clip->length());
  }
  boss.playIdleBattle();
}

void ActorStateSUMMON_SKILL0::OnExit() {
  soundSequence.stop();
  skillOff();
}

void ActorStateSUMMON_SKILL0::skillOff() {
  StageAnimationHandler& boss = unit();
  if (boss.isPlayLoopSkill) boss.finishLoopSkill(boss.aniSkills[std::size_t(animationIndex)]);
  boss.endSkill();
}

void ActorStateSUMMON_TURN::Enter(const CommandParameters& list) {
  euler = unit().object().euler() + Vec3(0, float(list.as<commands::Turn>().degrees), 0);
}

Sequence ActorStateSUMMON_TURN::OnEnter(const CommandParameters& list) {
  const Ref<ClipState> clip = turnClip(unit(), list.as<commands::Turn>().degrees);
  if (clip) unit().PlayAnimation(clip, PlayMode::All);
  co_await seconds(clip ? clip->length() : 0);
  unit().playIdle();
}

void ActorStateSUMMON_TURN::OnExit() { unit().SetRotation(fromEuler(euler)); }
