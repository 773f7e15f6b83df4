// ChainAttackManager: shows a chain attack, either as a cut-scene that begins and ends with a twirl effect, or in short
// where the units stand. Either way the target takes the damage at the end.
#include <algorithm>

#include "battle/ai/stage_ai_handler.h"
#include "battle/chain/chain_attack_manager.h"
#include "battle/chain/chain_filters.h"
#include "battle/chain/cinema_play.h"
#include "battle/commands/command_parameters.h"
#include "battle/flow/current_battle.h"
#include "battle/fx/actor_fx_event.h"
#include "battle/fx/camera_manager.h"
#include "battle/fx/effect_layer_manager.h"
#include "battle/fx/fx_effect.h"
#include "battle/fx/fx_effect_util.h"
#include "battle/fx/game_time_manager.h"
#include "battle/hud/battle_manager.h"
#include "battle/story/event_scene_handler.h"
#include "battle/units/actor_state_skill.h"
#include "battle/units/stage_animation_handler.h"
#include "core/assets/object_pool.h"
#include "core/sound/sound_manager.h"
#include "core/ui/layer_canvas.h"
#include "data/tables/stage_unit_script.h"
#include "engine/base/log.h"
#include "engine/data/template.h"
#include "engine/motion/clip_player.h"
#include "engine/physics/nav_agent.h"

using namespace engine;

namespace {

constexpr float resultTime = 3, zoomOutTime = 1;  // real seconds
constexpr float restTime = 10;      // game seconds after a cut-scene's results in which no chain attack can start
constexpr int smallModelId = 9004;  // the cut-scene shows this unit at twice the usual scale
constexpr std::size_t bindingEffect = 0, breakingEffect = 3;

using battle::hub;

void setTime(GameTimeManager::TIME_TYPE type, bool isOn) { hub()->gameTimeManager->SetTimeType(type, isOn); }

// Effects that are attached to a unit keep their layers.
void SetLayerRecursively(SceneObject& obj, int newLayer) {
  if (obj.get<FxEffect>()) return;
  obj.layer = newLayer;
  for (const auto& child : obj.children()) SetLayerRecursively(*child, newLayer);
}

// A unit that leaves the battlefield for the cut-scene, and its place and size on the battlefield, to restore them.
struct CutSceneActor {
  explicit CutSceneActor(const GameObject& who)
      : unit(who), parent(who->parent()), position(who->position()), rotation(who->rotation()) {}

  void leave(float size) {
    const Ref<NavAgent> agent = unit->get<NavAgent>();
    walking = agent && agent->isEnabled() ? agent : nullptr;
    scale = unit->localScale();
    unit->setLocalScale(Vec3(size));
  }
  void comeBack() const {
    unit->setLocalScale(scale);
    unit->setPosition(position);
    unit->setRotation(rotation);
    if (walking) walking->setEnabled(true);
  }

  GameObject unit, parent;
  Vec3 position;
  Quat rotation;
  Vec3 scale{1};
  Ref<NavAgent> walking{};
};

std::vector<CutSceneActor> callOut(const ChainAttackManager::Attackers& attackers, const GameObject& target) {
  std::vector<CutSceneActor> cast;
  for (const GameObject& unit : {target, attackers[0], attackers[1], attackers[2]}) {
    if (!unit) continue;
    cast.emplace_back(unit);
    unit->get<ActorFxEvent>()->ReturnShader();
    unit->setActive(true);
    SetLayerRecursively(*unit, EffectLayerManager::indexOf(EffectLayerManager::chain_attack));
  }
  return cast;
}

void leaveField(std::vector<CutSceneActor>& cast, const GameObject& target) {
  for (CutSceneActor& guest : cast) {
    if (!guest.unit) continue;
    SetLayerRecursively(*guest.unit, EffectLayerManager::indexOf(EffectLayerManager::light_set));
    // Resets the tint again, because the unit may have been hit in the frame of the command.
    guest.unit->get<ActorFxEvent>()->ReturnShader();
    guest.leave(guest.unit == target && StageAIHandler::of(target)->unit->id == smallModelId ? 2 : 1);
  }
}

// The attackers' AI is reset, while the target goes on with its knockdown.
void SetChainAttackBeforePosition(const std::vector<CutSceneActor>& cast, const GameObject& target) {
  for (const CutSceneActor& guest : cast) {
    if (!guest.unit) continue;
    guest.comeBack();
    if (guest.unit != target) StageAIHandler::of(guest.unit)->resetAI();
  }
}

void applyHits(const GameObject& target) {
  if (StageAnimationHandler* const victim = StageAnimationHandler::of(target)) victim->ShowChainAttackTotalDamage();
}

// Whether a story's text box is open. It would overlap the result cards.
bool isTalkGoing() {
  const Ref<EventSceneHandler> stories = hub()->stageEvent;
  return stories && stories->talkBox && stories->talkBox->activeInTree();
}

bool isStriking(const GameObject& attacker) {
  const StageAnimationHandler* const actions = StageAnimationHandler::of(attacker);
  if (!actions || !attacker->activeInTree() || actions->GetNowState() != ActorState::SKILL_CHAIN) return false;
  const Ref<ClipState>& skill = actions->aniSkills[StageUnitScript::chainSkill];
  return skill && skill->enabled && skill->time < skill->length();
}

void skipEffects(const ChainAttackManager::Attackers& attackers, bool skips) {
  for (const GameObject& attacker : attackers)
    if (attacker) attacker->get<ActorFxEvent>()->IsSkipEffect = skips;
}

}  // namespace

Sequence ChainAttackManager::PlayChainAttack(Attackers attackers, GameObject target) {
  const Ref<CameraManager> rig = battle::camera();
  const Ref<TwirlEffect> twirl = rig->mainCameraObject->getInChildren<TwirlEffect>();
  const Ref<SoundManager> sound = SoundManager::instance();

  std::vector<CutSceneActor> cast = callOut(attackers, target);
  sound->PlayChainBGM();
  sound->PlayUISound(SoundManager::chain_start);
  cinemaPlay->object().setActive(true);
  LayerCanvas::hide(*this, {LayerCanvas::field, LayerCanvas::battle, LayerCanvas::story, LayerCanvas::menu,
                            LayerCanvas::chat});  // the layer of the result cards stays visible
  twirl->Play();
  setTime(GameTimeManager::PAUSE, true);
  co_await realSeconds(twirl->totalDuration);

  twirl->Clear();
  leaveField(cast, target);
  setTime(GameTimeManager::PAUSE, false);
  setTime(GameTimeManager::CHAIN_ATTACK, true);
  rig->mainCameraObject->setActive(false);
  rig->setEnabled(false);  // the camera must follow no unit now, even if other code resumes it meanwhile
  // Errors are caught from here on, because the battle must get its usual speed back in the end.
  const bool begins = guarded("the start of a chain attack's cut-scene", [&] {
    cinemaPlay->Play(attackers, target);
    sound->PlayUISound(SoundManager::chain_target);
    StageAnimationHandler::of(target)->SetState(ActorState::CHAINKNOCKDOWN);
  });
  co_await until([this, begins] { return !begins || cinemaPlay->IsEnd(); });

  rig->mainCameraObject->setActive(true);
  rig->setEnabled(true);
  setTime(GameTimeManager::CHAIN_ATTACK, false);
  guarded("the end of a chain attack's cut-scene", [&] {
    cinemaPlay->SetAnimationDataSpeed(CinemaPlay::ActorAnimation, 1);
    cinemaPlay->SetAnimationDataSpeed(CinemaPlay::ActorEffect, 1);
    // The units leave the set before it is switched off, because that would stop all that they do.
    for (const CutSceneActor& guest : cast)
      if (guest.unit) guest.unit->setParent(guest.parent, Keep::World);
    cinemaPlay->StopPlay();
    sound->PlayBackgoundBGM();
    SetChainAttackBeforePosition(cast, target);
    hub()->battleManager->SetDefaultSpeedAnimation();
  });
  twirl->PlayBack();
  guarded("the hits of a chain attack", [&] { applyHits(target); });
  co_await realSeconds(twirl->totalDuration);

  twirl->Clear();
  LayerCanvas::show(*this);
  if (isTalkGoing()) hub()->battleManager->HideChainAttackResultUI();
  co_await realSeconds(resultTime);

  hub()->battleManager->HideChainAttackResultUI();
  co_await seconds(restTime);
  isPlayingChainAttack = false;
}

Sequence ChainAttackManager::PlayChainAttackSkip(Attackers attackers, GameObject target) {
  const Ref<CameraManager> rig = battle::camera();
  const auto showOnTarget = [&](std::size_t effect) {
    return FxEffectUtil::MakeFxEffectAtActorNodeChain(cinemaPlay->effList.at(effect)->object, target);
  };

  cinemaPlay->object().setActive(true);
  setTime(GameTimeManager::CHAIN_ATTACK, true);
  for (const GameObject& attacker : attackers)
    if (attacker)
      StageAnimationHandler::of(attacker)->SetState(ActorState::SKILL_CHAIN,
                                                    ActorStateSKILL_CHAIN::Parameters{attacker->position(), target});
  skipEffects(attackers, true);
  rig->playCameraZoomInForChainAttack(target);
  // This frame still has the usual speed: effects that are speeded up against the slow motion would be over at once.
  co_await nextFrame();
  const GameObject binding = showOnTarget(bindingEffect);
  co_await cinemaPlay->ChainDirectionStartSkip();
  // After a long frame, the chains are closed before the last blow.
  co_await until([&] { return std::ranges::none_of(attackers, isStriking); });

  cinemaPlay->SetAnimationDataSpeed(CinemaPlay::ActorEffect, 1);
  ObjectPool::Instance()->doDestroy(binding);
  setTime(GameTimeManager::CHAIN_ATTACK, false);
  const GameObject breaking = showOnTarget(breakingEffect);
  start(cinemaPlay->ChainDirectionEndSkip());
  SoundManager::instance()->PlayUISound(SoundManager::chain_end);
  const auto& [first, second, finish] = attackers;
  if (!isTalkGoing())
    hub()->battleManager->ShowChainAttackResultUISkip(first, second, finish, chainDamage(first, target),
                                                      chainDamage(second, target), chainDamage(finish, target));
  applyHits(target);
  skipEffects(attackers, false);
  co_await realSeconds(resultTime);

  rig->playCameraZoomOutForChainAttack();
  hub()->battleManager->HideChainAttackResultUI();
  cinemaPlay->object().setActive(false);
  co_await realSeconds(zoomOutTime);

  rig->stopCameraZoomOutForChainAttack();
  ObjectPool::Instance()->doDestroy(breaking);
  isPlayingChainAttack = false;
}
