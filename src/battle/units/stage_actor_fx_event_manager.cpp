#include "battle/units/stage_actor_fx_event_manager.h"

#include <array>

#include "battle/ai/battle_target_manager.h"
#include "battle/ai/skill_range_manager.h"
#include "battle/ai/stage_ai_handler.h"
#include "battle/buffs/stage_buff_handler.h"
#include "battle/flow/current_battle.h"
#include "battle/flow/stage_play_controller.h"
#include "battle/fx/actor_fx_event.h"
#include "battle/fx/fx_effect_util.h"
#include "battle/fx/tween/fx_throw_n_target.h"
#include "battle/numbers/stage_unit_status.h"
#include "battle/sound/sound_handler.h"
#include "battle/units/battle_actor_fx_event_manager.h"
#include "battle/units/stage_animation_handler.h"
#include "data/tables/stage_unit_script.h"
#include "engine/base/random.h"

using namespace engine;

namespace {

constexpr std::size_t spreadCopies = 5;  // copies of a TargetEvent's effect, distributed among the targets

// Returns nullptr if the object isn't a unit of the battle, or is gone.
StageAIHandler* fighter(const GameObject& go) {
  StageAIHandler* const ai = StageAIHandler::of(go);
  return ai && ai->status && ai->aniHandler ? ai : nullptr;
}

// Side effect: the attack of a super monster also destroys the ruins that it hits.
Units damageUnitsOf(const StageAIHandler& attacker) {
  Units targets;
  attacker.getDamageTarget(targets);
  return targets;
}

// Returns nullopt if buffs are requested while the attacker plays no attack or skill: then nothing is thrown.
std::optional<SkillBuffs> carriedBy(const StageAIHandler& attacker, bool includeBuff) {
  return includeBuff ? attacker.aniHandler->GetCurrentSkillBuff() : SkillBuffs();
}

void hit(const GameObject& attacker, const GameObject& target, bool isMelee) {
  const StageAIHandler* const victim = fighter(target);
  if (!victim || !attacker) return;
  victim->aniHandler->doDamageEvent(victim->aniHandler->setDamage(attacker), isMelee);
}

void AttackSoundPlay(const StageAnimationHandler& attacker) {
  if (!attacker.soundHandler) return;
  attacker.soundHandler->Attack(attacker.script->GetSkill(attacker.GetCurrentSkillAnimationIndex()).HitKind);
}

// Whether the attacker may hit the target. Interactive objects are hit only by the hero who was sent to them.
bool mayHit(const StageAIHandler& attacker, const StageAIHandler& target) {
  if (target.status->isDie() || !BattleTargetManager::isEnemy(attacker.object(), target.object())) return false;
  if (target.unit->kind != Unit::KIND::INTERACTION) return true;
  return attacker.isInteractionMode && attacker.interactionTarget == GameObject(target.object());
}

}  // namespace

void StageActorFxEventManager::ThrowEvent(ActorFxEvent& afe, int index, bool includeBuff) {
  const StageAIHandler* const attacker = fighter(afe.object());
  const std::optional<SkillBuffs> buffs = attacker ? carriedBy(*attacker, includeBuff) : std::nullopt;
  if (!buffs) return;
  for (const GameObject& target : damageUnitsOf(*attacker))
    FxEffectUtil::MakeThrowFxEffect(afe.GetFxEffectPrefab(index), afe.object(), target, true, *buffs);
}

void StageActorFxEventManager::ThrowAheadEvent(ActorFxEvent& afe, int index, bool includeBuff) {
  const StageAIHandler* const attacker = fighter(afe.object());
  const std::optional<SkillBuffs> buffs = attacker ? carriedBy(*attacker, includeBuff) : std::nullopt;
  if (!buffs) return;
  damageUnitsOf(*attacker);  // only to destroy ruins: the projectile hits what it touches
  FxEffectUtil::MakeThrowNTarget(afe.GetFxEffectPrefab(index), afe.object(), *buffs);
}

void StageActorFxEventManager::DamageEvent(ActorFxEvent& afe, int index) {
  const GameObject actor = afe.object();
  StageAIHandler* const attacker = fighter(actor);
  if (!attacker) return;
  AttackSoundPlay(*attacker->aniHandler);
  attacker->aniHandler->doAttackerDamageEvent();
  const Units targets = damageUnitsOf(*attacker);
  if (targets.empty() && attacker->unit->IsMelee()) attacker->playMiss();
  for (const GameObject& target : targets) {
    hit(actor, target, true);
    afe.showEffectOn(target, index);
  }
}

// Distributes the copies of the effect at random. This is only visual, so it may be different in a replay.
void StageActorFxEventManager::TargetEvent(ActorFxEvent& afe, int index) {
  const StageAIHandler* const attacker = fighter(afe.object());
  if (!attacker) return;
  Units targets = damageUnitsOf(*attacker);
  if (targets.empty() || !FxEffectUtil::AreEffectsShown()) return;
  if (targets.size() > spreadCopies) shuffle(targets);
  const std::size_t served = std::min(targets.size(), spreadCopies);

  std::array<int, spreadCopies> copies{};
  for (std::size_t i = 0; i < spreadCopies; ++i) ++copies[i < served ? i : std::size_t(randomInt(0, int(served)))];
  for (std::size_t i = 0; i < served; ++i)
    FxEffectUtil::MakeFxEffectAtActorNodeCount(afe.GetFxEffectPrefab(index), targets[i], copies[i]);
}

void StageActorFxEventManager::DamageEventNRD(ActorFxEvent& afe, int index) {
  const StageAIHandler* const attacker = fighter(afe.object());
  if (!attacker) return BattleActorFxEventManager().DamageEventNRD(afe, index);
  for (const GameObject& target : damageUnitsOf(*attacker)) {
    if (const StageAIHandler* victim = fighter(target)) victim->aniHandler->playDamage();
    afe.showEffectOn(target, index);
  }
}

void StageActorFxEventManager::Buff(ActorFxEvent& afe) {
  if (const StageAIHandler* caster = fighter(afe.object())) caster->aniHandler->addBuff();
}

void StageActorFxEventManager::ExplosionDamageEvent(ActorFxEvent& afe, int index) {
  const GameObject actor = afe.object();
  const StageAIHandler* const bomb = fighter(actor);
  if (!bomb || !battle::hub()) return;
  if (battle::play() && !battle::play()->IsObjectDeathDamageAndBuffOK()) return;

  Units targets;
  bomb->getExplosionTarget(targets);
  battle::hub()->skillrangemanager->SetRangeBombType(actor);
  for (const GameObject& target : targets) {
    if (const StageAIHandler* victim = fighter(target)) victim->aniHandler->doExplosionDamageEvent(actor);
    FxEffectUtil::MakeFxEffectAtActorNode(afe.GetFxEffectPrefab(index), target);
  }
}

void StageActorFxEventManager::SetDamage(const GameObject& attacker, const GameObject& target) {
  hit(attacker, target, false);
}

void StageActorFxEventManager::playTriggerStay(FxThrowNTarget& projectile, const GameObject& attacker,
                                               const GameObject& target, const SkillBuffs& buffs) {
  const StageAIHandler *const thrower = fighter(attacker), *const touched = fighter(target);
  if (!thrower || !touched || !mayHit(*thrower, *touched)) return;
  projectile.showHit(target);
  hit(attacker, target, false);
  AddBuff12(attacker, target, buffs);
  projectile.checkDestroy();
}

void StageActorFxEventManager::AddBuff12(const GameObject& attacker, const GameObject& target,
                                         const SkillBuffs& buffs) {
  for (const int id : {buffs.buff1, buffs.buff2})
    if (const StageAIHandler* victim = fighter(target); id > 0 && victim && victim->buffHandler)
      victim->buffHandler->addActiveBuff(id, attacker, buffs.isLoopSkill);
}
