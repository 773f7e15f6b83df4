// Start-up, clips, body and reach.
#include "battle/units/stage_animation_handler.h"

#include <algorithm>

#include "battle/ai/stage_ai_handler.h"
#include "battle/boss/actor_state_summon.h"
#include "battle/buffs/condition_buff_manager.h"
#include "battle/buffs/stage_buff_handler.h"
#include "battle/commands/command_parameters.h"
#include "battle/flow/current_battle.h"
#include "battle/fx/actor_fx_event.h"
#include "battle/hud/battle_actor.h"
#include "battle/numbers/hero_battle_data.h"
#include "battle/numbers/stage_unit_status.h"
#include "battle/sound/sound_handler.h"
#include "battle/units/actor_state_skill.h"
#include "battle/units/actor_states.h"
#include "battle/units/ground.h"
#include "core/base/engine_extensions.h"
#include "data/player/hero_data.h"
#include "data/tables/summon_script.h"
#include "engine/physics/body.h"
#include "engine/physics/collider.h"

using namespace engine;

REGISTER(StageAnimationHandler)

namespace {

using Animation = StageAnimationHandler::Animation;

// Clips of different layers add up, so a unit can flinch while it walks.
enum Layer { Stance = 0, Reaction = 1, Skill = 2 };

constexpr int normalAttacks = 3;
constexpr float flinchWithDeathClip = 1.f / 6;  // seconds of the death clip that replace a missing clip "damage"
constexpr float walkDamping = 0.75f;            // slows the clip of fast units, as if they took longer steps
constexpr float cullingDelay = 0.1f;            // seconds

Animation InitAnimationState(const Animation& clip, Layer layer, Wrap wrap) {
  if (!clip) return {};
  clip->layer = layer;
  clip->wrap = wrap;
  return clip;
}

template <class... States>
void addStates(StageAnimationHandler& unit) {
  (unit.AddActorState(std::make_unique<States>()), ...);
}

// Returns the point half a body ahead of the attacker.
Vec3 GetAttackerPosition(Vec3 att, Vec3 def, float size) {
  return flattened(att) + groundDirection(att, def) * size * 0.5f;
}

Vec3 GetDefenderPosition(Vec3 att, const Ref<Collider>& def) {
  return def ? def->bounds().closestPoint(flattened(att)) : flattened(att);
}

}  // namespace

StageAnimationHandler* StageAnimationHandler::of(const Actor& unit) {
  if (const StageAIHandler* ai = StageAIHandler::of(unit); ai && ai->aniHandler) return ai->aniHandler.get();
  return unit ? unit->get<StageAnimationHandler>().get() : nullptr;
}

void StageAnimationHandler::Init() {
  addStates<ActorStateINIT, ActorStateIDLE, ActorStateIDLE_BATTLE, ActorStateMOVE, ActorStateCOME, ActorStateCHEER,
            ActorStateESCAPE, ActorStateFEARRUN, ActorStateSKILL_FIX, ActorStateSKILL_SELECT, ActorStateSKILLHARD,
            ActorStateSKILL_CHAIN, ActorStateDAMAGE, ActorStateKNOCKBACK, ActorStateKNOCKDOWN, ActorStateCHAINKNOCKDOWN,
            ActorStateDEATH, ActorStateDEATH_DELAY, ActorStateREVIVAL>(*this);
  SetState(ActorState::INIT);
}

void StageAnimationHandler::doStart() {
  if (script) return;
  const SceneObject& own = object();
  bindClips();
  status = own.get<StageUnitStatus>();
  aihandler = own.get<StageAIHandler>();
  if (!status || !status->herodata) return;

  herodata = status->herodata;
  script = herodata->UNIT_SCRIPT;
  resourcemanager = battle::hub();
  heromanager = battle::heroes();
  buffHandler = own.get<StageBuffHandler>();
  conditionBuff = own.get<ConditionBuffManager>();
  battleData = own.get<HeroBattleData>();
  actorFxEvent = own.get<ActorFxEvent>();
  rigid = own.get<Body>();
  heroCollider = own.get<Collider>();
  soundHandler = object().getOrAdd<SoundHandler>();

  SetStateAndAnimation();
  ownSize = own.localScale().x;
  setColliderSize();
  if (buffHandler) buffHandler->init();
  init();
}

void StageAnimationHandler::bindClips() {
  anim = object().get<ClipPlayer>();
  if (!anim) return;
  const auto bind = [this](std::string_view name, Layer layer, Wrap wrap = Wrap::once) {
    return InitAnimationState(anim->state(name), layer, wrap);
  };
  aniIdle = bind("idle", Stance, Wrap::loop);
  aniMove = bind("move", Stance, Wrap::loop);
  aniSearch = bind("search", Stance);
  aniDown = bind("down", Stance);
  aniCome = bind("come", Reaction);
  aniCheer = bind("cheer", Reaction);
  aniFail = bind("fail", Reaction);
  aniDamage = bind("damage", Reaction);
  aniDeath = bind("death", Reaction);
  aniChainReady = anim->state("chain_ready");
  aniSkills = {bind("skill0", Skill), bind("skill1", Skill), bind("skill2", Skill), bind("skill3", Skill),
               bind("skill4", Skill), bind("skill5", Skill), Animation(),           bind("chain", Skill)};
}

void StageAnimationHandler::SetStateAndAnimation() {
  if (script->kind != Unit::KIND::SUPERMONSTER)
    return addStates<ActorStateSKILL0, ActorStateSKILL1, ActorStateSKILL2>(*this);

  addStates<ActorStateSUMMON_SKILL0, ActorStateSUMMON_SKILL1, ActorStateSUMMON_SKILL2>(*this);
  const TableRow<SummonScript> summon = SummonScript::GET(script->id);
  if (!summon || summon->kind != SummonScript::MANUAL_TYPE || !anim) return;
  addStates<ActorStateSUMMON_TURN>(*this);
  for (const char* name : {"left_45", "left_90", "left_135"}) aniLeftTurn.push_back(anim->state(name));
  for (const char* name : {"right_45", "right_90", "right_135", "right_180"}) aniRightTurn.push_back(anim->state(name));
}

void StageAnimationHandler::init() {
  enableNormalSkills.clear();
  for (int index = 0; index < normalAttacks; ++index)
    if (aniSkills[std::size_t(index)]) enableNormalSkills.push_back(index);
  damageLength = aniDamage ? aniDamage->length() : aniDeath ? flinchWithDeathClip : 0;
  setHitCount();
}

void StageAnimationHandler::resetActions() {
  SetVelocityZero();
  isSkillOn = false;
  playIdle();
  forgetCharge();
  isPlayLoopSkill = false;
  attackCount = 0;
  releaseSummonHolds(isCantMove);
  updateDebuff();
}

void StageAnimationHandler::AddActorState(std::unique_ptr<ActorStateCore> state) {
  state->SetActorFSMHandler(*this);
  AddState(std::move(state));
}

void StageAnimationHandler::SetState(ActorState state) {
  static const CommandParameters nothing;
  SetState(state, nothing);
}

void StageAnimationHandler::setHeroNo(int no) {
  heroNo = no;
  fixPoints.clear();
  selectPoints.clear();
}

void StageAnimationHandler::SetActor(const Ref<BattleActor::Hero>& actor) {
  battleActor = actor;
  status->UpdateCurrentHPEvent.add(
      actor, [this, actor] { actor->ChangeCurrentHP(float(status->GetCurrentHP()), float(status->GetBaseHP())); });
  buffHandler->OnChangeBuffDebuffEvent.add(actor.get(), &BattleActor::Hero::ChangeBuffList);
  buffHandler->OnChangeDefenceBuffEvent.add(actor.get(), &BattleActor::Hero::ChangeDefenceBuff);
  buffHandler->onAddBuffEvent.add(actor.get(), &BattleActor::Hero::addBuff);
  buffHandler->onRemoveBuffEvent.add(actor.get(), &BattleActor::Hero::removeBuff);
}

// ---- Clips

void StageAnimationHandler::PlayAnimation(const Animation& clip, PlayMode mode) {
  if (anim && clip) anim->play(*clip, mode);
}

void StageAnimationHandler::ChangeAnimation(const Animation& clip, PlayMode mode, float speed) {
  if (!clip || (aihandler && aihandler->isSuperMonsterPart)) return;
  if (status && status->isDie()) {
    if (clip != aniDeath) return;
    clip->wrap = Wrap::hold;
  }
  clip->speed = clip == aniMove && speed > 1 ? std::max(1.f, speed * walkDamping) : speed;
  PlayAnimation(clip, mode);
}

bool StageAnimationHandler::CheckAnimationExist(std::string_view aniname) const {
  const Ref<ClipPlayer> player = object().get<ClipPlayer>();
  return player && player->state(aniname);
}

void StageAnimationHandler::SetAnimationCullingType(ClipPlayer::Culling type) {
  if (anim) anim->culling = type;
}

void StageAnimationHandler::SetDefaultAnimationCullingType() {
  SetAnimationCullingType(ClipPlayer::Culling::basedOnRenderers);
}

void StageAnimationHandler::setSkill4State() {
  for (const Animation& clip : {aniIdle, aniDamage ? aniDamage : aniDeath})
    if (clip) clip->speed = 1;
}

void StageAnimationHandler::SetAnimationCullingTypeDelay() {
  after(cullingDelay, &StageAnimationHandler::SetDefaultAnimationCullingType);
}

// ---- Body

void StageAnimationHandler::SetRotation(Quat rotation) { object().setRotation(rotation); }

float StageAnimationHandler::GetEulerY() { return object().euler().y; }

void StageAnimationHandler::SetCollider(bool flag) {
  if (!heroCollider) return;
  heroCollider->setEnabled(flag);
  if (flag) setColliderSize();
}

void StageAnimationHandler::setColliderSize() {
  if (!heroCollider) return;
  const Vec3 size = heroCollider->bounds().size();
  colliderXSize = size.x;
  colliderZSize = size.z;
}

void StageAnimationHandler::SetVelocity(Vec3 velocity) {
  if (!rigid) return;
  rigid->kinematic = false;
  if (script->hero_move_speed > 0) rigid->velocity = velocity;
}

void StageAnimationHandler::SetVelocityZero() {
  if (!rigid) return;
  rigid->kinematic = true;
  rigid->velocity = Vec3(0);
}

void StageAnimationHandler::land(Vec3 from, Vec3 way) {
  constexpr float farthestInAFrame = 3;  // a unit that is farther off was moved elsewhere meanwhile
  SetVelocityZero();
  const Vec3 here = object().position(), aim = from + way;
  if (distance(from, here) > length(way) && distance(aim, here) < farthestInAFrame) object().setPosition(aim);
}

// ---- Speed and reach

float StageAnimationHandler::getMovingDistance() const {
  if (!script) return 1;
  return getMovingDistance(battleData ? battleData->GetMovingSpeed() : 1);
}

float StageAnimationHandler::getMovingDistance(float speed) const { return script->hero_move_range_value * speed; }

float StageAnimationHandler::getMovingSpeed(float dist) const {
  return script->hero_move_range_value > 0 ? dist / script->hero_move_range_value : 0;
}

float StageAnimationHandler::getMoveAniTime() const { return aniMove ? aniMove->length() : 1; }

float StageAnimationHandler::getAttackDistance() const {
  return getAttackDistance(GetCurrentSkill(), GetCurrentSkillAnimationIndex());
}

float StageAnimationHandler::getAttackDistance(const HeroSkill* skill, int skillIndex) const {
  if (!skill) return getAttackDistance(&script->GetSkill(0), 0);
  return skill->Type == HeroSkill::TYPE::CIRCLE ? GetSkillValue1(skillIndex) : GetSkillValue2(skillIndex);
}

float StageAnimationHandler::GetDistance(const StageAnimationHandler& defender) const {
  const Vec3 front = GetAttackerPosition(object().position(), defender.object().position(), colliderZSize);
  return EngineExtensions::Distance2D(front, GetDefenderPosition(front, defender.heroCollider));
}

Vec3 StageAnimationHandler::GetDirectionVector(const Actor& defender) const {
  const StageAIHandler* ai = StageAIHandler::of(defender);
  const Vec3 front = GetAttackerPosition(object().position(), defender->position(), colliderZSize);
  const Vec3 other = GetDefenderPosition(front, ai && ai->collider ? ai->collider : defender->get<Collider>());
  return nearlyEqual(front, other) ? object().forward() : other - front;
}
