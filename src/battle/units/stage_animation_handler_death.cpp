// Decides whether a unit dies or is revived, and removes it from the field. The states in between are in
// actor_states_death.cpp.
#include "battle/ai/stage_ai_handler.h"
#include "battle/buffs/stage_buff_handler.h"
#include "battle/commands/life_commands.h"
#include "battle/flow/current_battle.h"
#include "battle/flow/stage_hero_manager.h"
#include "battle/flow/stage_play_controller.h"
#include "battle/fx/actor_fx_event.h"
#include "battle/fx/fx_effect.h"
#include "battle/fx/fx_effect_util.h"
#include "battle/fx/game_time_manager.h"
#include "battle/fx/shadow_script.h"
#include "battle/hud/battle_actor.h"
#include "battle/interaction/interaction_manager.h"
#include "battle/loading/battle_mode.h"
#include "battle/numbers/stage_unit_status.h"
#include "battle/sound/stage_sound_manager.h"
#include "battle/story/event_scene_handler.h"
#include "battle/units/config.h"
#include "battle/units/stage_animation_handler.h"
#include "battle/units/stage_unit_controller.h"
#include "core/assets/object_pool.h"
#include "core/tables/lang.h"
#include "data/tables/buff_script.h"
#include "data/tables/stage_unit_script.h"
#include "engine/base/random.h"
#include "engine/physics/nav_obstacle.h"
#include "engine/scene/clock.h"
#include "engine/scene/world.h"
#include "engine/view/renderer.h"

using namespace engine;
using Actor = StageAnimationHandler::Actor;

namespace {

constexpr int blueSlots = 5;  // higher hero numbers are the opponent's
// Durations in seconds of game time, which then runs at a twentieth of its speed.
constexpr float slowDeath = 0.05f;
constexpr float slowDeathOfSuperMonster = 0.075f;

Actor prefab(const std::string& name) { return ObjectPool::Instance()->loadingprefabs->getPrefab(name); }

// Returns -1 for all units but the heroes of a line-up.
int slotOf(const StageAnimationHandler& unit) {
  if (unit.script->kind != Unit::KIND::HERO || unit.aihandler->isBlueSummon || !unit.heromanager) return -1;
  return unit.heromanager->getHeroNo(unit.object());
}

// Uses the unit's own revival buff, or else that of a friend. Returns false if there is none.
bool revive(StageAnimationHandler& unit) {
  if (unit.aihandler->isBlueSummon || unit.aihandler->isRedSummon || Unit::isObject(unit.script->kind)) return false;
  if (const auto battle = battle::play(); battle && battle->isOver) return false;

  const bool isSupport = !unit.buffHandler->IsPossibleRevival();
  const Ref<StageBuffHandler> giver = isSupport ? unit.buffHandler->GetSupporterBuffHandler() : unit.buffHandler;
  const TableRow<BuffScript> buff = giver ? giver->GetRevivalBuffScript(isSupport) : nullptr;
  if (buff)
    Command::send(unit.object(),
                  commands::Revival{.giver = giver->object(), .isSupport = isSupport, .percent = buff->Value});
  return buff != nullptr;
}

// Whether the unit can be revived after its death: in a defence, a card can do this for the player's heroes.
bool staysRevivable(const StageAnimationHandler& unit) {
  if (unit.script->kind != Unit::KIND::HERO || !unit.aihandler->IsBlueTeam()) return false;
  return battleMode().isDefence;
}

void endForcedMoves(StageAnimationHandler& unit) {
  unit.StopPush();
  unit.StopCharge();
  unit.SetVelocityZero();
}

Ref<Texture> burnRampOf(const StageResourceManager& hub, Unit::RACE race) {
  switch (race) {
    case Unit::RACE::ALL: return hub.BurnRamp_ALL_VIOLET;
    case Unit::RACE::HISTORY: return hub.BurnRamp_HISTORY_RED;
    case Unit::RACE::MYTHOLOGY: return hub.BurnRamp_MYTHOLOGY_BLUE;
    case Unit::RACE::LITERATURE: return hub.BurnRamp_LITERATURE_GREEN;
    default: return {};
  }
}

// Dissolves the unit within a second, a boss together with its parts. Each renderer has its own material, so other
// units of the same kind aren't affected.
Sequence dissolve(StageAnimationHandler& unit) {
  ActorFxEvent::Renderers renderers;
  for (const Ref<ActorFxEvent>& looks : unit.object().getAllInChildren<ActorFxEvent>())
    renderers.insert(renderers.end(), looks->charRenderer.begin(), looks->charRenderer.end());
  for (const Ref<Renderer>& renderer : renderers) {
    if (!renderer) continue;
    Material& material = renderer->material();
    material.shader = StageResourceManager::shader;
    material.textures["_SliceGuide"] = unit.resourcemanager->SliceGuide;
    material.textures["_BurnRamp"] = burnRampOf(*unit.resourcemanager, unit.script->race);
  }
  for (float gone = 0; gone < 1; gone += gameClock().frameTime) {
    for (const Ref<Renderer>& renderer : renderers)
      if (renderer) renderer->material().floats["_SliceAmount"] = gone;
    co_await nextFrame();
  }
}

Sequence fadeoutMob(StageAnimationHandler& unit) {
  if (const Ref<ShadowScript> shadow = unit.object().get<ShadowScript>()) shadow->TurnOffShadow();
  if (unit.actorFxEvent && unit.script->bomb != Unit::BOMB::AVAILABLE) co_await dissolve(unit);
  unit.resourcemanager->unitController->RemoveDieUnit(unit.object());
  destroy(Actor(unit.object()));
}

void dropContents(StageAnimationHandler& box, const Actor& killer) {
  const Ref<StagePlayController> battle = battle::play();
  if (!battle || !battle->IsObjectDeathDamageAndBuffOK()) return;

  const StageUnitScript& row = *box.script;
  if (row.drop_buff == StageUnitScript::SUPPLY_BOX_DROP_BUFF_ID) {
    battle->OpenSupplyBox(box.object());
  } else if (row.IsHaveDropBuff()) {
    Units team;
    box.resourcemanager->unitController->GetBlueTeam(false, team);
    box.AddDropBuff(row.drop_buff, team);
  } else if (killer && row.IsHaveSoloDropBuff()) {
    box.AddDropBuff(row.solo_drop_buff, {killer});
  }
}

void burst(StageAnimationHandler& box) {
  const bool isSupply = box.script->drop_buff == StageUnitScript::SUPPLY_BOX_DROP_BUFF_ID;
  const Ref<ObjectPool> pool = ObjectPool::Instance();
  if (const Actor effect = pool->doInstantiate(prefab(isSupply ? "supplies_ef00_00" : "oakTong_ef00_00"))) {
    effect->setParent(box.object().parent());
    effect->setPosition(box.object().position());
    pool->doDestroy(effect, effect->get<FxEffect>()->_totalTime);
  }
  if (const auto sounds = box.resourcemanager->object().get<StageSoundManager>()) sounds->StartBoxSound();
  destroy(Actor(box.object()));
}

void playNpcDeathStory(const StageResourceManager& hub) {
  if (hub.stageEvent && hub.gameTimeManager->GetRemainTime() > 0)
    hub.stageEvent->Play(StageEventScript::GET(Config::STAGE_EVENT_LINK_UNIT_DIE));

  Units team;
  hub.unitController->GetBlueTeam(false, team);
  for (const Actor& member : team)
    if (StageAnimationHandler* hero = StageAnimationHandler::of(member);
        hero && hero->script && hero->script->kind == Unit::KIND::HERO)
      hero->SetBuffText(BuffTextManager::TEXT_TYPE::DEBUFF, Lang::MSG("NPC_DIE"), true);
}

Sequence PlayFenceDeath(StageAnimationHandler& fence) {
  co_await seconds(float(fence.script->bomb_timer));
  if (fence.status->isDie()) co_return;
  fence.status->SetHP(0);
  fence.status->UpdateHP();
  fence.checkDie(nullptr);
}

}  // namespace

void StageAnimationHandler::checkDie(const Actor& killer) {
  if (!revive(*this)) Command::send(object(), commands::Death{killer});
}

void StageAnimationHandler::commandCheckDie(const commands::Death& death) {
  endForcedMoves(*this);
  if (GetNowState() == ActorState::REVIVAL) SetState(ActorState::INIT);  // its side has lost: cancels the revival
  if (aihandler->isInteractionMode && resourcemanager->interactionManager)
    resourcemanager->interactionManager->RemoveAttackerOnDie(aihandler);
  SetState(staysRevivable(*this) ? ActorState::DEATH_DEALY : ActorState::DEATH, death);
}

void StageAnimationHandler::commandRevival(const commands::Revival& revival) {
  endForcedMoves(*this);
  SetState(ActorState::REVIVAL, revival);
}

void StageAnimationHandler::commandFadeoutMob(const commands::FadeOut&) { start(fadeoutMob(*this)); }

void StageAnimationHandler::setDeathEffect() {
  const float scale = IsSuperMonster() ? object().localScale().x : 1;
  if (const Actor effect = FxEffectUtil::MakeFxEffectAtActorNode(prefab("death_mob"), object(),
                                                                 EffectLayerManager::default_effect, scale))
    EffectLayerManager::getInstance().setLayer(effect, EffectLayerManager::death_effect);
  destroyGameObject();
}

void StageAnimationHandler::destroyGameObject() {
  buffHandler->stopRepeat();
  const int slot = slotOf(*this);
  if (slot < 0) return Command::send(object(), commands::FadeOut());
  object().setActive(false);
  CheckGameEnd(slot < blueSlots);
}

void StageAnimationHandler::revivalGameObject() {
  buffHandler->startRepeat();
  if (battleActor) battleActor->playRevival();
}

void StageAnimationHandler::playObjectDeath(const Actor& killer) {
  if (!aniDeath) {
    dropContents(*this, killer);
    return burst(*this);
  }
  for (const Ref<NavObstacle>& obstacle : object().getAllInChildren<NavObstacle>()) obstacle->setEnabled(false);
  SetCollider(false);
  aniDeath->wrap = Wrap::hold;
  PlayAnimation(aniDeath, PlayMode::All);
  destroyAfter(object(), aniDeath->length());
}

void StageAnimationHandler::playSlowDeath() {
  resourcemanager->gameTimeManager->playSlowCamera(IsSuperMonster() ? slowDeathOfSuperMonster : slowDeath);
}

void StageAnimationHandler::CheckGameEnd(bool isBlue) {
  const Ref<StagePlayController> battle = battle::play();
  if (!battle) return;
  if (IsSuperMonster()) return battle->CheckGameEnd(false, false);

  const bool isNPC = script->kind == Unit::KIND::NPC;  // the battle is lost when an NPC dies
  if (isNPC) playNpcDeathStory(*resourcemanager);      // the end waits for the story that this starts
  battle->CheckGameEnd(isNPC, isBlue);
}

bool StageAnimationHandler::checkTeamDeath() const {
  const StageUnitController& units = *resourcemanager->unitController;
  return aihandler->IsBlueTeam() ? units.IsBlueTeamAllDeath() : units.IsRedTeamAllDeath();
}

void StageAnimationHandler::StartFenceDeath() {
  isFence = true;
  if (!coFenceDeath && script->bomb_timer != 0) coFenceDeath = start(PlayFenceDeath(*this));
}

void StageAnimationHandler::PlayLowUnitDeath(const Actor& attacker, float chance) {
  if (chance <= float(randomInt(0, 100))) return;
  if (!Unit::isLowUnit(script->kind)) return buffHandler->addActiveBuff(Config::BUFF_ID_FEAR, attacker);
  SetBuffText(BuffTextManager::TEXT_TYPE::DEBUFF, Lang::MSG("DESPAIR"));
  sendCommandDoDamageEvent(object(), {.attacker = attacker, .damage = status->GetCurrentHP(), .skill = true});
}
