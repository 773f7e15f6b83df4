#include "battle/chain/cinema_play.h"

#include "battle/ai/stage_ai_handler.h"
#include "battle/buffs/stage_buff_handler.h"
#include "battle/chain/chain_filters.h"
#include "battle/chain/chain_stage.h"
#include "battle/commands/command_parameters.h"
#include "battle/flow/current_battle.h"
#include "battle/fx/actor_fx_event.h"
#include "battle/fx/actor_fx_event_manager.h"
#include "battle/fx/camera_manager.h"
#include "battle/fx/effect_layer_manager.h"
#include "battle/fx/fx_effect.h"
#include "battle/fx/fx_effect_util.h"
#include "battle/fx/game_time_manager.h"
#include "battle/fx/item_transfrom_script.h"
#include "battle/fx/shadow_script.h"
#include "battle/hud/battle_manager.h"
#include "battle/units/actor_state_skill.h"
#include "battle/units/stage_animation_handler.h"
#include "core/assets/object_pool.h"
#include "core/assets/resources.h"
#include "data/tables/item_script.h"
#include "data/tables/stage_unit_script.h"
#include "engine/base/log.h"
#include "engine/draw/card_picture.h"
#include "engine/motion/clip_player.h"
#include "engine/physics/nav_agent.h"
#include "engine/scene/clock.h"
#include "engine/ui/canvas.h"
#include "engine/view/camera.h"
#include "engine/view/things.h"

using namespace engine;

REGISTER(CinemaPlay)

namespace {

constexpr const char* anchorNames[] = {"TargetActor", "Actor1", "Actor2", "Actor3"};
constexpr int allAttackers = 4, everybody = 5;
constexpr float cameraFov = 40;
constexpr float targetSize = 1.25f, giantSize = 0.95f;  // giantSize: for raid bosses, to fit them into the picture

void showOnSet(const GameObject& actor, bool isSeen) {
  EffectLayerManager::getInstance().setLayerChainAttack(
      actor, isSeen ? EffectLayerManager::chain_attack : EffectLayerManager::light_set);
}

// On the set the unit's AI pauses, the effects of its buffs stay behind, and its shadow and ring are hidden.
void holdOnSet(const GameObject& actor, bool isHeld) {
  StageAIHandler& ai = *StageAIHandler::of(actor);
  ai.isChainAttackDirection = isHeld;
  if (ai.buffHandler) isHeld ? ai.buffHandler->DetachEffectsParent() : ai.buffHandler->SetEffectsParent();
  showOnSet(actor, isHeld);
  if (const Ref<ShadowScript> shadow = actor->get<ShadowScript>())
    isHeld ? shadow->TurnOffShadow() : shadow->TurnOnShadow();
}

void InitActorStart(const GameObject& actor, const GameObject& anchor) {
  holdOnSet(actor, true);
  if (const Ref<NavAgent> agent = actor->get<NavAgent>()) agent->setEnabled(false);
  actor->setParent(anchor);
}

void SetClearRecursivie(SceneObject& part) {
  part.resetLocal();
  for (const auto& child : part.children()) SetClearRecursivie(*child);
}

GameObject effectAt(const std::string& path) { return ObjectPool::Instance()->loadingprefabs->getPrefab(path); }

auto speedOf(const Ref<ClipState>& clip) {
  return [clip](float speed) {
    if (clip) clip->speed = speed;
  };
}

}  // namespace

int chainDamage(const GameObject& attacker, const GameObject& target) {
  const StageAnimationHandler* const victim = StageAnimationHandler::of(target);
  return victim ? victim->GetChainAttackDamageByActor(attacker) : 0;
}

TableRow<StageUnitScript> unitOfActor(const GameObject& actor) {
  if (const StageAIHandler* const ai = StageAIHandler::of(actor)) return ai->unit;
  return actor ? StageUnitScript::ofFigure(actor->name) : nullptr;
}

void CinemaPlay::InitDefaultPosition() {
  for (std::size_t i = 0; i < roles.size(); ++i) {
    roles[i].anchor = object().findByName(anchorNames[i]);
    roles[i].home = roles[i].anchor->position();
  }
  EffectLayerManager::getInstance().setLayer(cinemaCameraObject, EffectLayerManager::chain_attack_effect);
  EffectLayerManager::getInstance().setLayer(chainAttackEffectCamera, EffectLayerManager::chain_attack_camera_effect);
  drawPictures(object());
  mainChain = chainAttackEffectCamera->find("MainChain");
  subChain = chainAttackEffectCamera->find("SubChain");
  for (const PlayData& entry : PlayDataList) {
    endTime = std::max(endTime, entry.endTime);
    if (!entry.effect.empty()) drawPictures(effectAt(entry.effect));
    if (entry.playType == PlayType::Actor_Move && entry.actorIndex >= 1 && entry.actorIndex <= 3)
      roleOf(entry.actorIndex).moveVec = {entry.actorMoveX, 0, entry.actorMoveZ};
  }
}

// Draws the pictures ahead of time, because drawing them in the cut-scene would make each turn of a page stall.
void CinemaPlay::drawPictures(const GameObject& part) {
  if (!part) return;
  for (const Ref<CardRenderer>& card : part->getAllInChildren<CardRenderer>())
    pictures.push_back(CardPicture::of(card->edge ? card->sprite->cutout() : card->sprite->bitmap()));
}

void CinemaPlay::Play(const std::array<GameObject, 3>& attackers, const GameObject& target) {
  timeScale = GameTimeManager::CHAIN_VALUE;
  for (std::size_t i = 0; i < roles.size(); ++i) {
    roles[i].actor = i == 0 ? target : attackers[i - 1];
    if (roles[i].actor) InitActorStart(roles[i].actor, roles[i].anchor);
  }
  begin();
  doUpdate();
}

void CinemaPlay::begin() {
  isPlay = true;
  isResultShown = false;
  time = 0;
  for (PlayData& entry : PlayDataList) entry.isPlaying = false;
  for (Role& role : roles) role.stand = Vec3(0);
  const TableRow<StageUnitScript> target = unitOfActor(GetActor(0));
  const bool isGiant = target && target->kind == Unit::KIND::SUPERMONSTER;
  roleOf(0).anchor->setLocalScale(Vec3(isGiant ? giantSize : targetSize));
  GetActorsSetting();
  OffCinemaCameraFilter();  // a chain attack without a cut-scene leaves the filter on
}

void CinemaPlay::PlayForTool() {
  ActorFxEventManager::setManager(true);
  ObjectPool::Instance()->init();
  if (!roles[0].anchor) InitDefaultPosition();
  effects.clear();
  for (Role& role : roles) role.actor = role.anchor->child(0);
  for (const Role& role : roles)
    if (role.actor) role.actor->get<ActorFxEvent>()->setTargets({GetActor(0)});
  EquipItemForTool();
  begin();
}

void CinemaPlay::EquipItemForTool() const {
  for (const Role& role : roles)
    if (const TableRow<StageUnitScript> unit = unitOfActor(role.actor))
      if (const TableRow<ItemScript> item = ItemScript::GET(unit->default_item))
        ItemTransfromScript::EQUIP_ITEM(role.actor, unit->id, item.get(), ItemTransfromScript::Auto, true);
}

// Two attackers stand closer together than three, and a single one stands in the middle.
void CinemaPlay::GetActorsSetting() {
  const auto& [target, first, second, finish] = roles;
  if (finish.actor) return;
  if (!second.actor) return first.anchor->setPosition(second.home);
  first.anchor->setPosition((first.home + second.home) / 2.f);
  second.anchor->setPosition((second.home + finish.home) / 2.f);
}

void CinemaPlay::StopPlay() {
  if (!isResultShown) PlayDataStartResult_UI();  // the target waits for this entry, which a long frame may have skipped
  AnimationDataList.clear();
  isPlay = false;
  time = 0;
  hideChains();
  cinemaCameraObject->setActive(false);
  object().setActive(false);
  for (const auto& [effect, use] : std::exchange(effects, {}))
    if (effect && ObjectPool::useOf(effect) == use) ObjectPool::Instance()->doDestroy(effect);
  for (Role& role : roles) {
    role.anchor->setPosition(role.home);
    if (const GameObject actor = std::exchange(role.actor, nullptr)) holdOnSet(actor, false);
  }
}

// ---- The clock

void CinemaPlay::onFrame() {
  if (!isPlay || gameClock().timeScale == 0) return;
  time += gameClock().realFrameTime;
  doUpdate();
}

void CinemaPlay::doUpdate() {
  for (PlayData& entry : PlayDataList) {
    if (time < entry.startTime || (time > entry.endTime && !entry.isPlaying)) continue;
    if (!std::exchange(entry.isPlaying, time <= entry.endTime))
      guarded("an entry of the chain attack's timeline", [&] { startEntry(entry); });
    if (entry.playType != PlayType::Actor_Move) continue;
    const float share = (time - entry.startTime) / std::max(0.001f, entry.endTime - entry.startTime);
    roleOf(entry.actorIndex).stand = walkOf(entry.actorIndex) * clamp01(share);
  }
  // The battle goes on slowly, so its walls and commands could move the actors: put them back. Figures only look left
  // or right.
  for (const Role& role : roles) {
    if (!role.actor) continue;
    role.actor->setLocalPosition(role.stand);
    role.actor->setLocalRotation(noRotation);
  }
}

void CinemaPlay::startEntry(const PlayData& entry) {
  const GameObject actor = GetActor(entry.actorIndex);
  switch (entry.playType) {
    case PlayType::Actor_Ani: return PlayActorAnimation(actor, entry.actorAni, entry.actorAniLoop);
    case PlayType::Actor_Move: return PlayDataStartActor_Move(entry);
    case PlayType::Camera_Ani:
      return PlayCameraAnimation(entry.actorIndex,
                                 entry.cameraAni.empty() ? nullptr : Resources::Load<Clip>(entry.cameraAni));
    case PlayType::Chain_play: return PlayDataStartChain_play(entry);
    case PlayType::Chain_Direction_Start: start(ChainDirectionStart()); return;
    case PlayType::Chain_Direction_End: start(ChainDirectionEnd()); return;
    case PlayType::Actor_Effect: return PlayDataStartActor_Effect(entry);
    case PlayType::Space_Effect: return PlayDataStartSpace_Effect(entry);
    case PlayType::Result_UI: return PlayDataStartResult_UI();
  }
}

// ---- Actors

void CinemaPlay::PlayActorAnimation(const GameObject& actor, const std::string& clip, bool loops, float speed) {
  const Ref<ClipPlayer> player = actor ? actor->get<ClipPlayer>() : nullptr;
  const Ref<ClipState> state = player ? player->state(clip) : nullptr;
  if (!state) return;
  AddAnimationData(ActorAnimation, speedOf(state), speed / timeScale);
  player->culling = ClipPlayer::Culling::always;
  if (!loops) state->stop();  // a clip that is held at its end starts again
  state->wrap = loops ? Wrap::loop : Wrap::hold;
  player->play(*state, ClipPlayer::Stop::All);
}

void CinemaPlay::PlayDataStartActor_Move(const PlayData& entry) {
  const GameObject actor = GetActor(entry.actorIndex);
  const TableRow<StageUnitScript> unit = unitOfActor(actor);
  const float stride = unit ? unit->hero_move_range_value : 0;
  if (stride <= 0) return;
  const float steps = length(walkOf(entry.actorIndex)) / stride;
  PlayActorAnimation(actor, "move", true, (entry.endTime - entry.startTime) * steps);
}

// Returns how far the actor walks. Two attackers end where the outer ones of three would, a single one where the middle
// one would.
Vec3 CinemaPlay::walkOf(int index) const {
  const auto& [target, first, second, finish] = roles;
  const Role& own = roleOf(index);
  if (finish.actor || index == 0) return own.moveVec;
  if (!second.actor) return second.moveVec;
  const Role& outer = index == 1 ? first : finish;
  return outer.home + outer.moveVec - own.anchor->position();
}

void CinemaPlay::PlayDataStartChain_play(const PlayData& entry) {
  Role& role = roleOf(entry.actorIndex);
  if (!role.actor) {
    SetChainLayer(entry.actorIndex);
    time += ACTOR_CHAIN_ANI_TIME;
    return;
  }
  role.actor->setActive(true);
  role.stand = role.anchor->toLocal(Vec3(0));
  PlayCameraAnimation(entry.actorIndex, role.actor->get<ActorFxEvent>()->cameraClip);
  cinemaCameraObject->getInChildren<ChainStage>()->turnTo(role.actor);
  if (StageAnimationHandler* const unit = StageAnimationHandler::of(role.actor))
    unit->SetState(ActorState::SKILL_CHAIN,
                   ActorStateSKILL_CHAIN::Parameters{.target = GetActor(0), .isInCutScene = true});
  else
    PlayActorAnimation(role.actor, "chain", false);
}

void CinemaPlay::PlayDataStartResult_UI() {
  isResultShown = true;
  const GameObject target = GetActor(0), first = GetActor(1), second = GetActor(2), finish = GetActor(3);
  cinemaCameraObject->getInChildren<ChainStage>()->turnTo(nullptr);
  StageAnimationHandler* const victim = StageAnimationHandler::of(target);
  if (!victim) return;
  victim->endChainKnockDown();
  battle::hub()->battleManager->ShowChainAttackResultUI(first, second, finish, chainDamage(first, target),
                                                        chainDamage(second, target), chainDamage(finish, target));
}

// ---- The camera

void CinemaPlay::PlayCameraAnimation(int actorIndex, const Ref<Clip>& clip) {
  SetChainLayer(actorIndex);
  if (!clip) return;
  cinemaCameraObject->setActive(true);
  ClipPlayer& player = *CameraAni->get<ClipPlayer>();
  player.stop();
  SetClearRecursivie(*CameraAni);
  CameraAni->getInChildren<engine::Camera>()->fieldOfView = cameraFov;
  player.add(clip, "shot");
  AddAnimationData(Camera, speedOf(player.state("shot")), 1 / timeScale);
  player.play("shot");
}

void CinemaPlay::SetChainLayer(int actorIndex) const {
  if (actorIndex < 0 || actorIndex > everybody) return;
  for (int i = 0; i < int(roles.size()); ++i)
    showOnSet(GetActor(i), actorIndex == i || actorIndex == everybody || (actorIndex == allAttackers && i > 0));
}

void CinemaPlay::OnCinemaCameraFilter() const { cinemaCameraObject->get<ChainSkillCameraFilterHandler>()->OnFilter(); }

void CinemaPlay::OffCinemaCameraFilter() const {
  cinemaCameraObject->get<ChainSkillCameraFilterHandler>()->OffFilter();
}

Vec3 CinemaPlay::GetUICameraPos(Vec3 world) const {
  if (!cinemaCameraObject->activeInTree()) return battle::camera()->getUICameraPos(world);
  return Vec3(canvasPoint(Vec2(CameraAni->getInChildren<engine::Camera>()->toScreen(world))), 0);
}

// ---- Effects

void CinemaPlay::PlayDataStartActor_Effect(const PlayData& entry) {
  const GameObject actor = GetActor(entry.actorIndex);
  if (const GameObject effect = FxEffectUtil::MakeFxEffectAtActorNodeChain(effectAt(entry.effect), actor))
    effects.emplace_back(effect, ObjectPool::useOf(effect));
}

void CinemaPlay::PlayDataStartSpace_Effect(const PlayData& entry) {
  const GameObject effect =
      GetActor(entry.actorIndex) ? ObjectPool::Instance()->doInstantiate(effectAt(entry.effect)) : nullptr;
  if (!effect) return;
  effects.emplace_back(effect, ObjectPool::useOf(effect));
  EffectLayerManager::getInstance().setLayer(effect, EffectLayerManager::chain_attack_effect);
  FxEffectUtil::SetParticleSpeedChain(effect);
  effect->setParent(object());
  effect->resetLocal();
  const Ref<FxEffect> own = effect->get<FxEffect>();
  const float lifetime = own && own->_totalTime > 0 ? own->_totalTime : entry.endTime - entry.startTime;
  ObjectPool::Instance()->doDestroy(effect, lifetime * timeScale);
}

void CinemaPlay::AddAnimationData(AnimationType type, std::function<void(float speed)> setSpeed, float speed) {
  setSpeed(speed);
  AnimationDataList.emplace_back(type, std::move(setSpeed));
}

void CinemaPlay::SetAnimationDataSpeed(AnimationType type, float speed) {
  for (const auto& [itsType, setSpeed] : AnimationDataList)
    if (itsType == type) setSpeed(speed);
}
