#include "battle/loading/stage_resource_manager.h"

#include "battle/ai/battle_target_manager.h"
#include "battle/ai/skill_range_manager.h"
#include "battle/buffs/buff_manager.h"
#include "battle/buffs/buff_text_manager.h"
#include "battle/chain/chain_attack_manager.h"
#include "battle/flow/current_battle.h"
#include "battle/flow/mob_appear_direction.h"
#include "battle/flow/stage_play_controller.h"
#include "battle/fx/camera_manager.h"
#include "battle/fx/death_directing.h"
#include "battle/fx/game_time_manager.h"
#include "battle/hud/battle_manager.h"
#include "battle/interaction/interaction_manager.h"
#include "battle/loading/battle_mode.h"
#include "battle/loading/placement_manager.h"
#include "battle/story/event_scene_handler.h"
#include "battle/story/world_map_setting_manager.h"
#include "battle/story/world_stage_direction_manager.h"
#include "battle/terrain/environment_manager.h"
#include "battle/units/skill_message.h"
#include "battle/units/stage_unit_controller.h"
#include "core/assets/object_pool.h"
#include "core/sound/sound_manager.h"
#include "core/ui/layer_canvas.h"
#include "core/ui/widgets/small_widgets.h"
#include "data/tables/stage_unit_script.h"
#include "engine/physics/collider.h"
#include "engine/physics/floor.h"
#include "engine/scene/world.h"
#include "engine/ui/canvas.h"
#include "engine/ui/rectangle.h"
#include "engine/ui/text.h"
#include "rewards/result/result_ui_manager.h"

using namespace engine;

REGISTER(StageResourceManager)

namespace {

LoadingPrefabs& assets() { return *ObjectPool::Instance()->loadingprefabs; }

GameObject hiddenCopy(const std::string& name, const GameObject& parent) {
  const GameObject made = copy(assets().getPrefab(name), parent);
  made->setActive(false);
  return made;
}

}  // namespace

void StageResourceManager::onCreated() {
  loadShared();
  findManagers();
  if (worldStageDirectionManager) worldStageDirectionManager->stopDirections();
  SetWall();
  set2dCanvas();
  DeathDirecting = StageUI->getInChildren<::DeathDirecting>();
  bossAppearUI = hiddenCopy("BossAppearUI", popupCanvas);
  StageUICanvas = StageUI->get<Canvas>();
  BattleUICanvas = BattleUI->get<Canvas>();
  BattleUI->setActive(true);
}

void StageResourceManager::onStarted() {
  ResultUIManager = hiddenCopy("ResultUI", object().parent())->get<::ResultUIManager>();
  ResultWin = hiddenCopy("ResultWin", BattleUI);
  ResultDefeat = hiddenCopy("ResultDefeat", BattleUI);
}

void StageResourceManager::loadShared() {
  LoadingPrefabs& from = assets();
  HeroFxNumber = from.getPrefab("HeroFxNumber");
  HeroFxNumberCritical = from.getPrefab("HeroFxNumberCritical");
  HeroFxNumberStrength = from.getPrefab("HeroFxNumberStrength");
  MobFxNumber = from.getPrefab("MobFxNumber");
  MobFxNumberCritical = from.getPrefab("MobFxNumberCritical");
  MobFxNumberStrength = from.getPrefab("MobFxNumberStrength");
  FxNumberMiss = from.getPrefab("FxNumberMiss");
  KnockDownFxNumber = from.getPrefab("KnockDownFxNumber");
  ChainAttackFxNumber = from.getPrefab("ChainAttackFxNumber");
  BuffText = from.getPrefab("BuffText");
  ExitEffect = from.getPrefab("exit");
  AppearEffect = from.getPrefab("appear");

  SliceGuide = from.getTex("dissolving");
  BurnRamp_ALL_VIOLET = from.getTex("violet_bumramp");
  BurnRamp_HISTORY_RED = from.getTex("red_bumramp");
  BurnRamp_MYTHOLOGY_BLUE = from.getTex("blue_BurnRamp");
  BurnRamp_LITERATURE_GREEN = from.getTex("green_bumramp");
}

// All components with the state of a battle belong to the battle screen, and so are new in each battle. The scene
// isn't: a repeated battle keeps it.
void StageResourceManager::findManagers() {
  SceneObject& own = object();
  battleManager = own.getInParents<BattleManager>();
  unitController = own.get<StageUnitController>();
  placementmanager = own.get<PlacementManager>();
  targetmanager = own.get<BattleTargetManager>();
  buffmanager = own.get<BuffManager>();
  bufftextmanager = own.get<BuffTextManager>();
  skillmessage = own.get<SkillMessage>();
  skillrangemanager = own.get<SkillRangeManager>();
  thumbnailmanager = own.get<ThumbnailManager>();
  chainAttackManager = own.get<ChainAttackManager>();
  gameTimeManager = own.get<GameTimeManager>();
  enviromentmanager = own.get<EnvironmentManager>();
  mobAppearDirection = own.get<MobAppearDirection>();
  stageEvent = own.get<EventSceneHandler>();

  soundMananger = SoundManager::instance();
  worldStageDirectionManager = findFirst<WorldStageDirectionManager>();
}

void StageResourceManager::SetWall() {
  const BattleMode& mode = battleMode();
  ActiveWall = mode.isDuel ? leagueWall : mode.isRaid ? summonWall : mode.isDefence ? defenceWall : worldWall;
  if (mode.isWorldStage) worldMapSettingManager = object().add<WorldMapSettingManager>();
  for (const Ref<Collider>& wall : {worldWall, leagueWall, summonWall, defenceWall}) wall->setEnabled(CheckWall(wall));
}

void StageResourceManager::setArenaSize(Vec2 halfSize) const {
  const Ref<RoundWall> ring = as<RoundWall>(ActiveWall);
  if (ring) ring->setRadius(halfSize.x);
  if (const Ref<BoxCollider> box = as<BoxCollider>(ActiveWall)) {
    box->setCenter({0, box->center().y, 0});
    box->setSize({2 * halfSize.x, box->size().y, 2 * halfSize.y});
  }

  Floor& floor = *ActiveWall->object().parent()->getInChildren<Floor>();
  floor.object().setPosition(Vec3(0));
  floor.size = 2.f * halfSize;
  floor.round = bool(ring);
}

void StageResourceManager::SetWallEnable(bool flag) const { ActiveWall->setEnabled(flag); }

void StageResourceManager::set2dCanvas() {
  for (const GameObject& layer : {BuffTextUI, DamageHealUI, BubbleUI, SkillImageUI}) layer->getOrAdd<CanvasGroup>();

  const std::pair<std::string, GameObject> layers[] = {
      {"Damage", DamageHealUI}, {"Skill", SkillImageUI}, {"HPGauge", HeroHPUI}, {"SkillRange", SkillRangeUI}};
  for (const auto& [name, layer] : layers) {
    for (const char side : {'0', '1'}) {
      canvas2dChildren.push_back(create(name + side, layer));
      canvas2dChildren.back()->add<CanvasGroup>();
    }
  }
}

GameObject StageResourceManager::GetEffect2dParent(bool isBlue, SideLayer layer) const {
  const std::size_t index = 2 * std::size_t(layer) + (isBlue ? 0 : 1);
  return index < canvas2dChildren.size() ? canvas2dChildren[index] : nullptr;
}

void StageResourceManager::SetDefencePopup() {
  defenceBuffSelectUI = hiddenCopy("defence/BuffCardSelect", popupCanvas);
  defenceBuffSelectUI->toFirstSibling();
}

void StageResourceManager::StartDefenceBuffSelectUI() const { defenceBuffSelectUI->setActive(true); }

void StageResourceManager::SetInteractionManager() {
  interactionManager = object().add<InteractionManager>();
  interactionManager->InitInteraction();
}

void StageResourceManager::popupDeathDirecing(bool deathHeroIsBlue, const SharedRef<HeroData>& deathHero,
                                              const SharedRef<HeroData>& attacker) const {
  if (DeathDirecting) DeathDirecting->init(deathHeroIsBlue, deathHero, attacker);
}

Sequence StageResourceManager::PlayBossAppearUI(TableRow<StageUnitScript> boss) {
  const auto showBanner = [this](bool isOn) {
    bossAppearUI->setActive(isOn);
    if (isOn)
      LayerCanvas::hide(*this, {LayerCanvas::field, LayerCanvas::battle});
    else
      LayerCanvas::show(*this);
  };
  bossAppearUI->findByName("Name")->get<Text>()->setText(boss->name);
  bossAppearUI->findByName("Title2")->get<Text>()->setText(boss->GetSkill(StageUnitScript::passiveSkill).SkillName);
  bossAppearUI->findByName("BackGroundImage")->get<Graphic>()->setColor(boss->GetRaceColor());
  showBanner(true);

  // After the end of the battle, cameraNotUpdate stays true.
  const Ref<CameraManager> camera = battle::camera();
  const Ref<StagePlayController> battle = battle::play();
  co_await until([camera, battle] { return !camera->cameraNotUpdate || battle->isOver; });

  showBanner(false);
  battle->isPlayingBossDirection = false;
}
