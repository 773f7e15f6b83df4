#include "battle/loading/placement_manager.h"

#include "battle/ai/stage_ai_handler.h"
#include "battle/boss/parts_animation_handler.h"
#include "battle/boss/super_monster_controller.h"
#include "battle/buffs/condition_buff_manager.h"
#include "battle/buffs/stage_buff_handler.h"
#include "battle/commands/battle_commands.h"
#include "battle/commands/command_manager.h"
#include "battle/flow/current_battle.h"
#include "battle/flow/stage_hero_manager.h"
#include "battle/fx/actor_fx_event.h"
#include "battle/fx/item_effect_transfrom_script.h"
#include "battle/fx/item_transfrom_script.h"
#include "battle/fx/shadow_script.h"
#include "battle/hud/battle_manager.h"
#include "battle/hud/hero_state_manager.h"
#include "battle/interaction/interaction_manager.h"
#include "battle/loading/battle_mode.h"
#include "battle/loading/map_setting_manager.h"
#include "battle/numbers/stage_unit_status.h"
#include "battle/units/stage_unit_controller.h"
#include "core/assets/object_pool.h"
#include "data/player/hero_data.h"
#include "data/tables/figures.h"
#include "data/tables/item_script.h"
#include "engine/physics/body.h"
#include "engine/physics/collider.h"
#include "engine/physics/nav_agent.h"
#include "engine/physics/nav_obstacle.h"
#include "engine/scene/world.h"
#include "engine/view/renderer.h"

using namespace engine;

REGISTER(PlacementManager)

namespace {

constexpr int teamSize = LineupManager::MEMBEM_MAX;
constexpr float heroHideDelay = 0.1f;  // seconds until a placed hero is hidden: time for its components to start
constexpr float summonEffectTime = 2;
constexpr int bombFuseEffect = 2;  // index among the effects of a bomb's model
constexpr float vineHeight = 3;
constexpr float vineRiderHeight = 30;  // out of sight

GameObject prefabNamed(const std::string& name) { return ObjectPool::Instance()->loadingprefabs->getPrefab(name); }

// Returns the model of a hero, without its skin if this version lacks that (as it may for an opponent). A raid boss has
// a template of its own with its parts, even if it shares its figure with a stage's boss.
GameObject modelOf(const HeroData& hero) {
  if (hero.UNIT_SCRIPT->kind == Unit::KIND::SUPERMONSTER) return unitFigure(*hero.UNIT_SCRIPT, "summon_{0}");
  const GameObject dressed = figureNamed(PlacementManager::getPrefabName(hero));
  return dressed ? dressed : unitFigure(*hero.UNIT_SCRIPT);
}

// Creates the unit inactive, so that `onCreated` of its components is only called once the unit is complete.
GameObject hiddenCopy(const GameObject& model, const GameObject& parent) {
  const GameObject unit = copy(model, templateRoot());
  unit->setActive(false);
  unit->setParent(parent);
  return unit;
}

// Adds the components that every unit and every part of a boss has.
void enlist(const GameObject& unit, const PlacementManager::Hero& hero, bool isBlue) {
  CommandManager::Instance()->addTarget(
      unit, {.unit = hero->ID(), .rank = hero->Rank, .tech = hero->Tech, .team = isBlue ? 0 : 1});
  unit->getOrAdd<StageAIHandler>()->SetTeam(isBlue);
  unit->add<StageBuffHandler>();
  unit->add<ConditionBuffManager>();
  if (!unit->get<StageAnimationHandler>()) unit->add<StageAnimationHandler>();
  unit->add<StageUnitStatus>()->SetHeroData(hero);
  unit->get<StageAnimationHandler>()->doStart();
}

StageAIHandler& aiOf(const GameObject& unit) { return *unit->get<StageAIHandler>(); }
const StageUnitScript& rowOf(const GameObject& unit) { return *unit->get<StageUnitStatus>()->getUnit(); }

void tellPlacement(const GameObject& unit, const PlacementUnitData& placement) {
  aiOf(unit).SetData(placement.S, placement.T, placement.DD, placement.PL);
}

void stand(const GameObject& unit, const PlacementUnitData& placement) {
  unit->setLocalRotation(fromEuler(0, placement.RY, 0));
  unit->setLocalPosition({placement.PX, 0, placement.PZ});
}

void shift(const GameObject& unit, Vec3 by) { unit->setLocalPosition(unit->localPosition() + by); }

// The agent is off until the unit's AI switches it on.
void addRestingAgent(const GameObject& unit) { unit->add<NavAgent>()->setEnabled(false); }

void makeObstacle(const GameObject& unit) {
  unit->getOrAdd<NavObstacle>();
  unit->get<Body>()->kinematic = true;
}

void switchColliderOff(const GameObject& unit) {
  if (const Ref<Collider> collider = unit->get<Collider>()) collider->setEnabled(false);
}

void addGauge(const GameObject& unit, HeroStateManager::HP_GAUGE_TYPE type) {
  unit->add<HeroStateManager>()->InitHpGauge(type);
}

// A legendary skin has its item as part of the model; then `isChangeItem` is false.
void equip(const GameObject& unit, const HeroData& hero, bool isChangeItem) {
  ItemTransfromScript::EQUIP_ITEM(unit, hero.ID(), hero.Item.get(), ItemTransfromScript::Auto, isChangeItem);
  ItemEffectTransfromScript::SET_EFFECT_SKIN(*unit, hero.GetSkinID(), hero.Item ? hero.Item->GetItemEffectIndex() : -1);
}

void equipDefaultItem(const GameObject& unit) {
  const StageUnitScript& row = rowOf(unit);
  if (row.default_item <= 0) return;
  ItemTransfromScript::EQUIP_ITEM(unit, row.id, ItemScript::GET(row.default_item).get(), ItemTransfromScript::Auto,
                                  true);
}

// Teams count waves from 1.
int waveNumber(const PlacementUnitData& placement, int nextWave) {
  return (battleMode().comesInWaves ? placement.WN : nextWave) + 1;
}

// Hides the unit from the next frame on, when its components have started. It isn't drawn until then, because a defence
// places the next round's monsters in the middle of the picture.
void hideUntilEntrance(const GameObject& unit) {
  aiOf(unit).setDeactiveDelay(0);
  for (const Ref<Renderer>& part : unit->getAllInChildren<Renderer>()) {
    part->setEnabled(false);
    part->after(0, [part] { part->setEnabled(true); });
  }
}

// Whether the unit is hidden until its entrance. Units behind a fence are visible from the start, and so are
// objects, except those of the kind MOB_ITEM.
bool waitsForEntrance(Unit::KIND kind, EntranceKind appear) {
  return Unit::isObject(kind) ? appear == EntranceKind::MOB_ITEM : appear != EntranceKind::FENCE;
}

std::string GetSummonPartsImageName(const GameObject& core, int index) {
  return "summon/p_" + rowOf(core).prefab + std::to_string(index);
}

const char* tagOf(Unit::KIND kind) {
  switch (kind) {
    case Unit::KIND::MOB: return "mob";
    case Unit::KIND::MIDDLEBOSS: return "middleBoss";
    case Unit::KIND::BOSS: return "boss";
    case Unit::KIND::SUPERMONSTER: return "supermonster";
    default: return Unit::isObject(kind) ? "box" : "hero";
  }
}

}  // namespace

StageResourceManager& PlacementManager::manager() const { return *object().get<StageResourceManager>(); }

std::string PlacementManager::getPrefabName(const HeroData& herodata) {
  const int skin = herodata.GetSkinID();
  return herodata.UNIT_SCRIPT->prefab + (skin != 0 ? "_" + std::to_string(skin) : "");
}

GameObject PlacementManager::InitHeroObject(const Hero& herodata, bool isBlue, int index, Vec3 position,
                                            Quat rotation) {
  const GameObject unit = SetComponents(herodata, isBlue);
  if (!unit) {
    leaveSlotEmpty(isBlue);
    return {};
  }
  unit->setLocalRotation(rotation);
  unit->setLocalPosition(position);
  SetHeroVecs(position, int(battle::heroes()->heros.size()));
  addRestingAgent(unit);
  if (isBlue) unit->get<ShadowScript>()->SetFloor(false, true);

  unit->setActive(true);
  aiOf(unit).setDeactiveDelay(heroHideDelay);
  SetHero(unit, isBlue, index);
  addGauge(unit, battleMode().isDuel ? HeroStateManager::LEAGUE : HeroStateManager::DEFAULT);

  if (isBlue) {
    manager().unitController->AddBlueTeam(unit, false, false, 0);
    manager().battleManager->SetHero(unit, herodata, index);
  } else {
    manager().unitController->AddRedTeam(unit, false, false, 0);
  }
  equip(unit, *herodata, herodata->GetSkinRank() != UIDefine::LEGENDARY);
  MapSettingManager::PreloadUnit(*herodata, unit);
  return unit;
}

void PlacementManager::leaveSlotEmpty(bool isBlue) const {
  StageHeroManager& heroes = *battle::heroes();
  const int count = int(heroes.heros.size());
  heroes.setHeros({}, count);
  if (isBlue) manager().battleManager->SetHero({}, {}, count);
}

// The red side's slots follow the blue side's.
void PlacementManager::SetHero(const GameObject& unit, bool isBlue, int index) const {
  const int slot = isBlue ? index : index + teamSize;
  unit->tag = "hero";
  battle::heroes()->setHeros(unit, slot);
  unit->get<StageAnimationHandler>()->setHeroNo(slot);
}

void PlacementManager::SetHeroVecs(Vec3 position, int count) {
  if (count < int(vecs.size())) vecs[std::size_t(count)] = position;
}

GameObject PlacementManager::InitNPC(const Hero& herodata, const PlacementUnitData& placement) {
  const GameObject unit = SetComponents(herodata, true);
  if (!unit) return {};
  tellPlacement(unit, placement);
  stand(unit, placement);
  linkVec = unit->localPosition();
  unit->tag = "hero";
  addRestingAgent(unit);
  if (const GameObject range = prefabNamed("rangeCanvas")) copy(range, unit)->name = "rangeCanvas";
  addGauge(unit, HeroStateManager::DEFAULT);
  unit->get<ShadowScript>()->SetFloor(true, true);

  unit->setActive(true);
  aiOf(unit).setDeactiveDelay(0);
  manager().unitController->AddBlueTeam(unit, false, true, 0);
  equip(unit, *herodata, true);
  return unit;
}

GameObject PlacementManager::InitMobObject(const PlacementUnitData& placement, int nextWave, Hero herodata) {
  if (!herodata) herodata = std::make_shared<HeroData>(placement.ID, 0, 0);
  const StageUnitScript& row = *herodata->UNIT_SCRIPT;
  if (row.kind == Unit::KIND::SUPERMONSTER) return InitSuperMonsterObject(placement, nextWave, herodata);

  const bool isBlue = EntranceKind(placement.DK) == EntranceKind::MOB_ITEM;
  const GameObject unit = SetComponents(herodata, isBlue);
  if (!unit) return {};
  putOnMap(unit, placement);
  StageUnitController& teams = *manager().unitController;

  // A vine belongs to no team. It hangs over its place, and is hidden if a monster will enter on it.
  if (row.prefab == "jungle_vine") {
    shift(unit, axis::up * vineHeight);
    unit->setActive(!teams.IsSpecialMoveTool(unit));
    return unit;
  }

  SetAppearDirection(unit, placement);
  unit->setActive(true);
  if (row.kind == Unit::KIND::BOSS || Unit::isHeroDirectionKind(row.kind)) equipDefaultItem(unit);
  if (waitsForEntrance(row.kind, EntranceKind(placement.DK))) {
    if (placement.PL && placement.S <= 1)
      aiOf(unit).StartShadow();
    else
      hideUntilEntrance(unit);
  }

  if (isBlue)
    teams.AddBlueTeam(unit, false, false, waveNumber(placement, nextWave));
  else
    teams.AddRedTeam(unit, false, false, waveNumber(placement, nextWave));
  return unit;
}

GameObject PlacementManager::InitSuperMonsterObject(const PlacementUnitData& placement, int nextWave,
                                                    const Hero& herodata) {
  const TableRow<SummonScript> summon = SummonScript::GET(herodata->ID());
  const GameObject model = modelOf(*herodata);
  if (!summon || !model || !model->get<SuperMonsterController>()) {
    logWarning("unit " + std::to_string(herodata->ID()) + " is left out: it lacks what a summon boss needs");
    return {};
  }
  const GameObject core = SetComponents(herodata, false);
  SuperMonsterController& controller = *core->get<SuperMonsterController>();
  controller.corePart = core;

  std::vector<SummonPartInfo> parts = summon->partsInfos;
  std::erase_if(parts, [](const SummonPartInfo& part) { return part.partId <= 0; });
  parts.resize(std::min(parts.size(), controller.subParts.size()));
  BattleManager& screen = *manager().battleManager;
  if (battleMode().isRaid) screen.InitSummonParts(int(parts.size()));
  for (std::size_t i = 0; i < parts.size(); ++i)
    InitSuperMonsterPart(int(i), controller.subParts[i], placement, nextWave, parts[i], core);

  putOnMap(core, placement, summon->kind == SummonScript::STATUE_TYPE);
  SetAppearDirection(core, placement);
  core->setActive(true);
  aiOf(core).setDeactiveDelay(0);
  equipDefaultItem(core);
  manager().unitController->AddRedTeam(core, false, false, waveNumber(placement, nextWave));
  if (battleMode().isRaid) {
    controller.SetHP();
    screen.InitMobInfo(core->get<StageUnitStatus>());
    screen.TurnOnMobInfo();
  }
  return core;
}

// The part comes with the boss's model, and has neither a Body nor a shadow of its own.
GameObject PlacementManager::InitSuperMonsterPart(int index, const GameObject& part, const PlacementUnitData& placement,
                                                  int nextWave, const SummonPartInfo& info,
                                                  const GameObject& core) const {
  PartsAnimationHandler& actions = *part->add<PartsAnimationHandler>();
  actions.core = core;
  actions.partsIndex = index;
  actions.isDontTargetPart = index == core->get<SuperMonsterController>()->specialPartIndex;
  actions.partsInfo = info;

  const int rank = core->get<StageUnitStatus>()->herodata->Rank;
  enlist(part, std::make_shared<HeroData>(info.partId, rank, 0), false);
  aiOf(part).isSuperMonsterPart = true;
  tellPlacement(part, placement);
  part->tag = "mob";
  addRestingAgent(part);
  switchColliderOff(part);
  part->setActive(true);

  manager().unitController->AddRedTeam(part, false, false, waveNumber(placement, nextWave));
  if (battleMode().isRaid)
    manager().battleManager->SetSummonPart(index, GetSummonPartsImageName(core, index), part->get<StageUnitStatus>());
  return part;
}

GameObject PlacementManager::InitSummonObject(int id, Vec3 position, Quat rotation, const GameObject& owner,
                                              const GameObject& attacker) {
  const Hero herodata = std::make_shared<HeroData>(id, owner->get<StageUnitStatus>()->herodata->Rank, 0);
  const bool isBlue = aiOf(attacker).IsBlueTeam();
  const GameObject unit = SetComponents(herodata, isBlue);
  if (!unit) return {};
  unit->setLocalPosition(position);
  unit->setRotation(rotation);

  const StageUnitScript& row = *herodata->UNIT_SCRIPT;
  if (row.hero_move_speed > 0) {
    unit->get<Collider>()->trigger = true;
    unit->add<NavAgent>();
  } else {
    makeObstacle(unit);
  }

  StageAIHandler& ai = aiOf(unit);
  ai.SetSummon(owner);
  if (isBlue) {
    manager().unitController->AddBlueTeam(unit, true, false, 0);
    unit->getOrAdd<ShadowScript>()->SetFloor(false, false);
  } else {
    manager().unitController->AddRedTeam(unit, true, false, 0);
  }
  addGauge(unit, HeroStateManager::SUMMON);
  unit->setActive(true);
  if (const GameObject effect = prefabNamed("pet_recall_00"))
    destroyAfter(copy(effect, Place{position}, map), summonEffectTime);

  ai.startAI();
  ai.StartHP();
  if (row.bomb == Unit::BOMB::AVAILABLE) unit->get<ActorFxEvent>()->FxEffectEvent(bombFuseEffect);
  return unit;
}

GameObject PlacementManager::InitInteraction(const Hero& herodata, Vec3 position, int nextWave) {
  const GameObject unit = SetComponents(herodata, false);
  if (!unit) return {};
  SetTagAndNav(unit, herodata->UNIT_SCRIPT->kind);
  unit->setLocalPosition(position);
  unit->setActive(true);
  manager().unitController->AddRedTeam(unit, false, false, nextWave + 1);
  manager().interactionManager->AddInteractionObject(unit);
  return unit;
}

// Creates a unit with all its components, still inactive.
GameObject PlacementManager::SetComponents(const Hero& herodata, bool isBlue) const {
  if (!herodata) return {};
  const StageUnitScript& row = *herodata->UNIT_SCRIPT;
  const GameObject model = row.prefab.empty() ? nullptr : modelOf(*herodata);
  if (!model) {
    logWarning("unit " + std::to_string(row.id) + " is left out: there is no model \"" + row.prefab + "\"");
    return {};
  }

  const GameObject unit = hiddenCopy(model, map);
  unit->setLocalScale(Vec3(row.GetSize(battleMode().raidRank)));
  setSpray(unit, *herodata);
  Body& body = *unit->getOrAdd<Body>();
  body.gravity = true;
  body.kinematic = false;
  body.frozen = Body::PositionY | Body::Rotations;
  enlist(unit, herodata, isBlue);
  if (!Unit::isObjectDestroyKind(row.kind)) unit->add<ShadowScript>();
  return unit;
}

// The collider is off, so that nothing can hit the unit before it has entered.
void PlacementManager::putOnMap(const GameObject& unit, const PlacementUnitData& placement, bool isStatueType) const {
  tellPlacement(unit, placement);
  aiOf(unit).isLineOut = placement.LO;
  stand(unit, placement);
  switchColliderOff(unit);
  SetTagAndNav(unit, rowOf(unit).kind, isStatueType);
}

void PlacementManager::SetTagAndNav(const GameObject& unit, Unit::KIND kind, bool isStatueType) const {
  if (kind == Unit::KIND::NONE || kind == Unit::KIND::HUNTER || kind == Unit::KIND::SUPERMONSTER_PARTS) return;
  unit->tag = tagOf(kind);

  if (Unit::isObject(kind))
    makeObstacle(unit);
  else if (isStatueType)
    unit->get<Body>()->kinematic = true;
  else
    addRestingAgent(unit);

  if (kind == Unit::KIND::OBJECT_DONTDESTROY) manager().unitController->others.push_back(unit);
  if (Unit::isHeroDirectionKind(kind)) addGauge(unit, HeroStateManager::LEAGUE);
  if (kind == Unit::KIND::SUPERMONSTER && !unit->get<NavObstacle>()) unit->add<NavObstacle>()->setEnabled(false);
}

// Moves the unit to where its entrance begins, and sets the kind of entrance in its AI.
void PlacementManager::SetAppearDirection(const GameObject& unit, const PlacementUnitData& placement) const {
  StageAIHandler& ai = aiOf(unit);
  const StageUnitScript& row = rowOf(unit);
  const bool walks = bool(unit->get<NavAgent>());
  const float distance = float(placement.DD);
  switch (EntranceKind(placement.DK)) {
    case EntranceKind::FALL:
      if (!walks) return;
      shift(unit, unit->up() * distance);
      ai.isJump = true;
      return;
    case EntranceKind::PARABOLIC:
      if (!walks) return;
      shift(unit, -unit->forward() * distance);
      return ai.SetParabolicValue(distance, placement.DH, placement.DT);
    case EntranceKind::FENCE: manager().unitController->AddFence(unit, placement.FN); return ai.SetFenceGroup();
    case EntranceKind::VINE:
      if (!walks) return;
      ai.SetSpecialMove();
      if (row.GetSpecialMoveDirection() != EntranceKind::VINE) return;
      shift(unit, axis::up * vineRiderHeight);
      if (const GameObject vine = manager().unitController->GetSpecialMoveTool(unit)) vine->setActive(false);
      return;
    case EntranceKind::MOB_ITEM: return ai.SetMobItem();
    default:
      const bool appearsOnTheSpot =
          row.kind == Unit::KIND::BOSS || unit->get<StageAnimationHandler>()->CheckAnimationExist("come");
      if (Unit::isMovableKind(row.kind) && !appearsOnTheSpot) shift(unit, -unit->forward() * distance);
  }
}

// Colours the unit's own material, because the same hero may be on both sides.
void PlacementManager::setSpray(const GameObject& unit, const HeroData& herodata) {
  if (herodata.GetSprayID() == 0) return;
  const GameObject part = unit->findByName(getPrefabName(herodata));
  if (const Ref<Renderer> body = (part ? part : unit)->get<Renderer>())
    body->material().colors["_MaskColor"] = herodata.GetSpray();
}
