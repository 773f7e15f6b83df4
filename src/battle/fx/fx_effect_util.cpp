/*
 * Takes effects from the pool, places them at the node that their template names, and fits their
 * layer, speed and lifetime to what the actor is doing. The makers build a Spawn first and give up
 * if it holds no effect. Standing effects are then attached and scheduled for their return, while
 * projectiles get their data and are started. Effects that must not look slowed have their speed
 * divided by the time scale and their delay multiplied by it.
 */
#include "battle/fx/fx_effect_util.h"

#include <algorithm>
#include <set>

#include "battle/chain/chain_attack_manager.h"
#include "battle/chain/cinema_play.h"
#include "battle/flow/current_battle.h"
#include "battle/fx/fx_effect.h"
#include "battle/fx/game_time_manager.h"
#include "battle/fx/run_dummy.h"
#include "battle/fx/tween/fx_throw_n_target.h"
#include "battle/hud/setting_panel.h"
#include "battle/units/stage_animation_handler.h"
#include "core/assets/object_pool.h"
#include "core/base/engine_extensions.h"
#include "core/base/setting_manager.h"
#include "data/tables/stage_unit_script.h"
#include "engine/base/log.h"
#include "engine/scene/clock.h"

using namespace engine;
using battle::hub;

namespace {

// Projectiles fly a fifth farther than the actor's reach: a reach of 5 gives a distance of 6.
constexpr float flightBeyondReach = 1.2f;

// Yaw angles in degrees, for one to five copies.
constexpr int mostFanned = 5;
// The row is the count less one, and only its first `count` angles are used; the rest are filled
// with 0. Three copies take 0, 45 and -45.
constexpr float fans[mostFanned][mostFanned] = {
    {0}, {45, -45}, {0, 45, -45}, {45, 90, -45, -90}, {0, 45, 90, -45, -90}};

bool isChainPlaying() { return hub() && hub()->gameTimeManager && hub()->gameTimeManager->GetChainTimeScaleOn(); }

// Returns the current time scale, but never 0, since speeds are divided by it: during a pause, it is that of a chain
// attack if one is running, otherwise 1.
float slowMotion() {
  if (gameClock().timeScale > 0) return gameClock().timeScale;
  return isChainPlaying() ? GameTimeManager::CHAIN_VALUE : 1;
}

// An instance from the pool, standing at the node that its template names.
struct Spawn {
  // Leaves `effect` empty if the actor has no ActorNode of its own or the prefab has no FxEffect.
  // Callers need to test only `effect`: when it is set, `settings` and `node` are set too.
  Spawn(const GameObject& prefab, const GameObject& actor) {
    const Ref<ActorNode> nodes = actor ? actor->get<ActorNode>() : nullptr;
    settings = prefab ? prefab->get<FxEffect>() : nullptr;
    if (!nodes || !settings) return;
    node = nodes->GetNode(settings->_node);
    effect = ObjectPool::Instance()->doInstantiate(prefab, node->position(), node->rotation());
    // A reused instance may still have changed looping or an enabled follower, which must be
    // undone before attach sets up the new use.
    if (effect) effect->get<FxEffect>()->resetChanges();
  }

  // isNotFollow takes precedence over SetAsDummy. `scale` counts only in these two cases; an
  // effect that simply hangs on its node doesn't use it.
  void attach(float scale) const {
    const Vec3 size = settings->GetBaseScale() * scale;
    if (settings->isNotFollow) return effect->setLocalScale(size);
    if (!settings->SetAsDummy) return hangOnNode();
    effect->setParent(node, Keep::World);
    effect->getOrAdd<RunDummy>()->Init(node);
    // The node's scale also multiplies its children, so a large node is divided out: size 3 on a
    // node of scale 2 becomes 1.5 locally and 3 again in the world. Nodes below 1 are divided by
    // 1, so the effect shrinks with them.
    effect->setLocalScale(size / std::max(1.f, node->scale().x));
  }
  void hangOnNode() const {
    effect->setParent(node, Keep::World);
    // A trail keeps the position and rotation it was created with, while other effects take over
    // the template's transform.
    if (!settings->IsTrail) GameObjectExtensions::ApplyTransform(*effect, settings->object());
  }
  void returnLater(float timeScale) const {
    // At a time scale of 0.25, a total time of 2 becomes 0.5. The particles then run at speed 4,
    // so they still get through 2 seconds of their animation.
    ObjectPool::Instance()->doDestroy(effect, settings->_totalTime * timeScale);
  }

  Ref<FxEffect> settings;  // the template's
  GameObject node;
  GameObject effect;  // nullptr if anything is missing
};

void joinBattle(const GameObject& effect, const GameObject& actor,
                EffectLayerManager::LAYER layer = EffectLayerManager::default_effect) {
  EffectLayerManager::getInstance().setLayer(actor, effect, layer);
  FxEffectUtil::SetParticleSpeed(actor, effect, isChainPlaying());
}

// Factor by which buffs widen the actor's current skill.
float widening(const GameObject& actor) {
  const StageAnimationHandler* const actions = StageAnimationHandler::of(actor);
  const HeroSkill* const skill = actions ? actions->GetCurrentSkill() : nullptr;
  // Only line skills are widened, and the check for a positive base value also prevents a division
  // by zero. A base of 2 that buffs raise to 4 gives 2.
  const bool isLine = skill && skill->Type == HeroSkill::TYPE::LINE && skill->Value1 > 0;
  return isLine ? actions->GetSkillValue1(*skill) / skill->Value1 : 1;
}

// Takes a projectile from the pool and points it ahead. The caller sets its distance and starts it.
Ref<FxThrowNTarget> aimAhead(const GameObject& prefab, const GameObject& actor, const SkillBuffs& buffs) {
  // Checked before the Spawn, so that an unsuitable prefab takes nothing from the pool.
  if (!prefab || !prefab->get<FxThrowNTarget>()) return {};
  const Spawn spawn(prefab, actor);
  if (!spawn.effect) return {};
  // Depends on the order of ActorNode::Type: kerberosHeadR and all types behind it shoot along
  // their node's negative right axis, the others along the actor's forward direction. A type added
  // at the end is aimed by its node too.
  const bool hasOwnAxis = spawn.settings->_node >= ActorNode::Type::kerberosHeadR;
  const Ref<FxThrowNTarget> projectile = spawn.effect->get<FxThrowNTarget>();
  projectile->SetData(actor, spawn.node->position(), buffs);
  spawn.effect->setLocalScale(spawn.settings->GetBaseScale() * Vec3(widening(actor), 1, 1));
  projectile->SetDirection(hasOwnAxis ? -spawn.node->right() : actor->forward());
  joinBattle(spawn.effect, actor);
  return projectile;
}

}  // namespace

GameObject FxEffectUtil::effectNamed(const std::string& name) {
  // "0" means that no effect is wanted, so it returns before the warning.
  if (name == "0") return nullptr;
  const GameObject found = ObjectPool::Instance()->loadingprefabs->getPrefab(name);
  if (found && found->get<FxEffect>()) return found;
  static std::set<std::string> told;
  // insert reports true only for a new name, so each missing effect is logged once, however often
  // it is requested.
  if (told.insert(name).second) logWarning("there is no effect " + name);
  return nullptr;
}

GameObject FxEffectUtil::MakeFxEffectAtActorNode(const GameObject& prefab, const GameObject& actor,
                                                 EffectLayerManager::LAYER layer, float scale) {
  const Spawn spawn(prefab, actor);
  if (!spawn.effect) return {};
  spawn.attach(scale);
  if (spawn.settings->_totalTime != 0) spawn.returnLater(GetTimeScale(actor));
  joinBattle(spawn.effect, actor, layer);
  return spawn.effect;
}

GameObject FxEffectUtil::MakeFxEffectAtActorNodeChain(const GameObject& prefab, const GameObject& actor, float scale) {
  const Spawn spawn(prefab, actor);
  if (!spawn.effect) return {};
  spawn.attach(scale);
  // Uses the slow motion whatever the actor's state is, unlike MakeFxEffectAtActorNode, which asks
  // GetTimeScale.
  if (spawn.settings->_totalTime != 0) spawn.returnLater(slowMotion());
  EffectLayerManager::getInstance().setLayer(spawn.effect, EffectLayerManager::chain_attack);
  SetParticleSpeedChain(spawn.effect);
  return spawn.effect;
}

void FxEffectUtil::MakeFxEffectAtActorNodeCount(const GameObject& prefab, const GameObject& actor, int count) {
  for (int i = 0; i < count; ++i) {
    const Spawn spawn(prefab, actor);
    if (!spawn.effect) return;
    spawn.hangOnNode();
    // Must follow hangOnNode, which sets the transform itself. With more than five copies there is
    // no row to read, so they all keep the same direction.
    if (count <= mostFanned) spawn.effect->setLocalRotation(fromEuler(0, fans[count - 1][i], 0));
    spawn.returnLater(GetTimeScale(actor));
    joinBattle(spawn.effect, actor);
  }
}

GameObject FxEffectUtil::MakeThrowFxEffect(const GameObject& prefab, const GameObject& actor, const GameObject& target,
                                           bool isHit, const SkillBuffs& buffs) {
  if (!target || !prefab || !prefab->get<FxThrow>()) return {};
  const Spawn spawn(prefab, actor);
  if (!spawn.effect) return {};
  const Ref<FxThrow> projectile = spawn.effect->get<FxThrow>();
  projectile->SetData(actor, target, isHit, spawn.node->position(), buffs);
  joinBattle(spawn.effect, actor);
  // Comes last, because it starts the movement, which needs the data, layer and speed set above.
  projectile->Execute();
  return spawn.effect;
}

GameObject FxEffectUtil::MakeThrowNTarget(const GameObject& prefab, const GameObject& actor, const SkillBuffs& buffs) {
  const Ref<FxThrowNTarget> projectile = aimAhead(prefab, actor, buffs);
  if (!projectile) return {};
  if (const StageAnimationHandler* actions = StageAnimationHandler::of(actor))
    projectile->distance = flightBeyondReach * actions->getAttackDistance();
  projectile->Execute();
  return projectile->object();
}

GameObject FxEffectUtil::MakeThrowNTargetShowroom(const GameObject& prefab, const GameObject& actor,
                                                  const SkillBuffs& buffs) {
  const Ref<FxThrowNTarget> projectile = aimAhead(prefab, actor, buffs);
  if (!projectile) return {};
  projectile->distance = prefab->get<FxThrowNTarget>()->distance;  // a battle may have changed it
  projectile->Execute();
  return projectile->object();
}

void FxEffectUtil::SetParticleSpeed(const GameObject& actor, const GameObject& effect, bool IsChainPlaying) {
  IsChainPlaying ? SetParticleSpeedChain(effect) : SetParticleSpeedNoChain(actor, effect);
}

void FxEffectUtil::SetParticleSpeedNoChain(const GameObject& actor, const GameObject& effect) {
  // In an ordinary attack the time scale counts as 1, so the effect keeps speed 1 and slows down
  // with the battle. In a chain skill at 0.25 it gets speed 4 and looks unslowed.
  if (const Ref<FxEffect> moving = effect->get<FxEffect>()) moving->setSpeed(1 / GetTimeScale(actor));
}

void FxEffectUtil::SetParticleSpeedChain(const GameObject& effect) {
  // Captures the effect by value, so the function can be handed to the cinema and called after
  // this method has returned. It does nothing for an object without FxEffect.
  const auto setSpeed = [moving = effect->get<FxEffect>()](float speed) {
    if (moving) moving->setSpeed(speed);
  };
  setSpeed(1 / slowMotion());
  if (const Ref<CinemaPlay> cinema = GetCinemaPlay())
    cinema->AddAnimationData(CinemaPlay::ActorEffect, setSpeed, 1 / slowMotion());
}

float FxEffectUtil::GetTimeScale(const GameObject& actor) {
  const StageAnimationHandler* const actions = hub() ? StageAnimationHandler::of(actor) : nullptr;
  if (!actions) return 1;
  const ActorState state = actions->GetNowState();
  const bool isBossEntering = state == ActorState::COME && actions->script && actions->script->kind == Unit::KIND::BOSS;
  // Only a chain skill and a boss's entrance are exempt from slow motion. The result is never 0,
  // because slowMotion rules that out, so callers may divide by it.
  return state == ActorState::SKILL_CHAIN || isBossEntering ? slowMotion() : 1;
}

// Returns nullptr without a hub or chain attack manager, so callers have to check the result.
Ref<CinemaPlay> FxEffectUtil::GetCinemaPlay() {
  return hub() && hub()->chainAttackManager ? hub()->chainAttackManager->cinemaPlay : nullptr;
}

bool FxEffectUtil::AreEffectsShown() {
  return SettingManager::Instance()->GetBattleSettings(SettingPanel::EFFECT_EFFECT);
}

bool FxEffectUtil::IsCameraShaken() {
  return SettingManager::Instance()->GetBattleSettings(SettingPanel::SKILL_CAMERA_EFFECT);
}
