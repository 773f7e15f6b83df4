#include "battle/loading/map_setting_manager.h"

#include <algorithm>

#include "app/game_master.h"
#include "app/loading_scene_prefab.h"
#include "battle/ai/stage_ai_handler.h"
#include "battle/commands/command_manager.h"
#include "battle/flow/current_battle.h"
#include "battle/flow/stage_hero_manager.h"
#include "battle/fx/actor_fx_event_manager.h"
#include "battle/fx/camera_manager.h"
#include "battle/fx/fx_effect.h"
#include "battle/fx/mob_dialog.h"
#include "battle/hud/battle_manager.h"
#include "battle/hud/setting_panel.h"
#include "battle/interaction/interaction_manager.h"
#include "battle/loading/battle_mode.h"
#include "battle/loading/formation_cells.h"
#include "battle/loading/placement_manager.h"
#include "battle/numbers/stage_unit_status.h"
#include "battle/story/world_stage_direction_manager.h"
#include "battle/units/stage_unit_controller.h"
#include "core/assets/object_pool.h"
#include "core/base/capped_sum.h"
#include "data/player/hero_data.h"
#include "data/tables/dialog_script.h"
#include "engine/base/budget.h"
#include "engine/base/format.h"
#include "engine/base/random.h"
#include "engine/data/pictures.h"
#include "engine/scene/world.h"

using namespace engine;
using battle::hub;

REGISTER(MapSettingManager)

namespace {

constexpr int interactionUnitId = 9370;
constexpr int correctedFormation = 4;

// Values of the loading gauge when the placing of the heroes begins, and of the map's units.
constexpr float gaugeAtHeroes = 0.4f;
constexpr float gaugeAtUnits = 0.7f;

Ref<TextAsset> findLayout(const std::string& path) {
  return ObjectPool::Instance()->loadingprefabs->getTextAsset(path);
}

const std::string& layout(const std::string& path) {
  const Ref<TextAsset> file = findLayout(path);
  if (!file) throw std::runtime_error("there is no layout file " + path);
  return file->text;
}

// Uses the first formation if this version lacks the opponent's.
std::vector<int> cellsOf(int formation) {
  const std::string prefix = "formation/Formation_";
  if (!findLayout(prefix + std::to_string(formation))) {
    logWarning(format("there is no formation {0}", formation));
    formation = 0;
  }
  return formationCells(layout(prefix + std::to_string(formation)));
}

// A replay shows the player's heroes as they were in that battle.
SharedRef<HeroData> heroOf(const HeroInfo& info, bool isBlue) {
  const bool isAsToday = isBlue && CommandManager::Instance()->commandMode != CommandManager::REPLAY;
  return isAsToday ? HeroData::GET(info.id) : std::make_shared<HeroData>(info, isBlue);
}

void advanceGauge(float amount) {
  const Ref<LoadingScenePrefab> panel = GameMaster::Instance()->LoadingScenePrefab;
  if (panel) panel->setLoadingGauge(std::clamp(amount, panel->getLoadingAmount(), 1.f));
}

float getHeroLoadingAmount(float amount, bool isBlue, bool hasRedTeam) {
  const float ratio = (gaugeAtUnits - gaugeAtHeroes) / (hasRedTeam ? 2 : 1);
  return gaugeAtHeroes + ratio * (isBlue ? amount : 1 + amount);
}

float getLoadingAmount(int created, int createMax, float amount) {
  return gaugeAtUnits + (1 - gaugeAtUnits) * float(created) / float(createMax) * (1 + amount);
}

}  // namespace

void MapSettingManager::Init(std::unique_ptr<ISettingManager> manager) {
  settingManager = std::move(manager);
  settingManager->Init(this);
  ActorFxEventManager::setManager(false);
}

void MapSettingManager::onStarted() {
  InitCommandManager();
  start(coPreloadUI());
  loading = start(Loading());
}

void MapSettingManager::InitCommandManager() {
  const Ref<CommandManager> bus = CommandManager::Instance();
  bus->init();
  bus->addTargetName(hub()->object(), "pc");
  bus->addTargetName(battle::heroes()->object(), "heromanager");
}

// The mode sends the teams as commands. The command for the red team leads to LoadMapFile.
Sequence MapSettingManager::Loading() {
  if (settingPanel) settingPanel->LoadSetting();
  hub()->HeroHPUICanvas->setActive(false);
  co_await settingManager->Loading();
  settingManager->PreadingEventActor();
}

bool MapSettingManager::hasEnded() const {
  const bool awaitsHost = !placing && CommandManager::Instance()->commandMode == CommandManager::CLIENT;
  return loading && !loading.running() && !placing.running() && !awaitsHost;
}

void MapSettingManager::LoadMapFile(const std::string& fileName) {
  if (placing) return logWarning("the map is set up only once");
  save = MapJsonManager::GetSaveJsonToObject(layout("map/" + fileName));
  setStageInfo(battleMode().comesInWaves);
  placing = start(coSetMap());
}

void MapSettingManager::setStageInfo(bool isWaveType) {
  if (isWaveType)
    for (const PlacementUnitData& record : save.P) stage.WC = std::max(stage.WC, record.WN);
  else
    stage.WC = capped(std::int64_t(stage.ES) - stage.SS + 1);
  if (stage.WC > budget::waves) throw std::runtime_error("layout file: it has too many waves or sections");
  hub()->battleManager->InitSection(stage.WC);
}

Sequence MapSettingManager::coSetMap() {
  co_await coSetHeros(true, Vec3(save.BFPX, 0, save.BFPZ));
  if (!redInfos.empty()) co_await coSetHeros(false, Vec3(save.RFPX, 0, save.RFPZ));
  preloadFightSounds();
  SetCameraData(stage.CT);

  // The interaction objects draw from the battle's seed, so they too must be done before the fight begins.
  const SequenceHandle interactions = start(coSetInteraction());
  co_await coSetPlace();
  co_await interactions;
  if (const Ref<WorldStageDirectionManager> directions = hub()->worldStageDirectionManager)
    co_await directions->SetWorldSectionDirection();
  co_await nextFrame();

  settingManager->AddPlayController(object());
  GameMaster::Instance()->hideLoadingPanel();
}

Sequence MapSettingManager::coSetHeros(bool isBlue, Vec3 centre) {
  const HeroInfos infos = isBlue ? blueInfos : redInfos;
  const Quat rotation = fromEuler(0, isBlue ? 0 : 180, 0) * settingManager->GetHeroRotation();
  const int formation = isBlue ? hub()->battleManager->GetFormation() : LineupManager::Instance()->GetEnemyFormation();
  const std::vector<int> cells = cellsOf(formation);

  for (std::size_t i = 0; i < cells.size(); ++i) {
    const SharedRef<HeroData> hero = i < infos.size() ? heroOf(infos[i], isBlue) : nullptr;
    const Vec3 position = centre + settingManager->GetHeroPosition(cells[i], isBlue, formation == correctedFormation);
    hub()->placementmanager->InitHeroObject(hero, isBlue, int(i), position, rotation);
    advanceGauge(getHeroLoadingAmount(float(i + 1) / float(cells.size()), isBlue, !redInfos.empty()));
    co_await nextFrame();
  }
}

void MapSettingManager::SetCameraData(int type) {
  cameraData = MapJsonManager::GetCameraJsonToObject(layout("camera/camera_" + std::to_string(type)));
  battle::camera()->initData(type);
}

// Places the units section by section, or wave by wave as far as the mode wants them now.
Sequence MapSettingManager::coSetPlace() {
  const std::vector<ISettingManager::Placements> groups = placeList();
  const int createMax = getCreateCount(int(groups.size()));
  for (int next = 0; next < int(groups.size()); ++next) {
    ISettingManager::Placements records = groups[std::size_t(next)];
    const int wave = records.empty() ? settingManager->startWave() + next : next;
    if (records.empty()) records = settingManager->GetDoDataList(records, wave);

    for (std::size_t k = 0; k < records.size(); ++k) {
      co_await settingManager->LoadingActor(records[k], wave);
      advanceGauge(getLoadingAmount(next, createMax, float(k + 1) / float(records.size())));
    }
    advanceGauge(getLoadingAmount(next, createMax, 1));
    if (settingManager->IsSetPlaceEnd(settingManager->startWave() + next)) break;
  }
}

// Returns the map's units by section, with an additional section for units that are only seen from afar.
std::vector<ISettingManager::Placements> MapSettingManager::placeList() const {
  std::vector<ISettingManager::Placements> groups(std::size_t(std::max(stage.WC, 0) + 1));
  const int lastWave = std::max(stage.WC - 1, 0);  // the first is 0
  for (const PlacementUnitData& record : save.P) {
    if (record.S >= 1 && record.S <= int(groups.size()))
      groups[std::size_t(record.S - 1)].push_back(record);
    else
      logWarning(format("unit {0} is left out: the map has no section {1}", record.ID, record.S));
    if (battleMode().comesInWaves && record.WN > lastWave)
      logWarning(format("unit {0} never comes: its wave is {1}, and the last is {2}", record.ID, record.WN, lastWave));
  }
  return groups;
}

int MapSettingManager::getCreateCount(int groups) const {
  int count = 0;
  while (count < groups && !settingManager->IsSetPlaceEnd(settingManager->startWave() + count)) ++count;
  return count + 1;
}

Sequence MapSettingManager::coSetInteraction() {
  if (save.IL.empty()) co_return;
  hub()->SetInteractionManager();
  for (const MapJsonManager::InteractionSpotLocationData& spot : save.IL)
    co_await settingManager->LoadingInteraction(spot, interactionUnitId, 1);
  hub()->interactionManager->SetInteracionEffect();
}

// New units are paused from the start. Those of earlier waves fight on.
Sequence MapSettingManager::LoadingActor(int wave) {
  const ISettingManager::Placements none;
  const ISettingManager::Placements records = settingManager->GetDoDataList(none, wave);
  for (const PlacementUnitData& record : records) co_await settingManager->LoadingActor(record, wave);
}

void MapSettingManager::CreateSupplyBox() {
  if (hub()->unitController->IsExistSupplyBox()) return;
  const MapJsonManager::SupplyBoxLocationData spot = GetRandomSupplyBoxPosition();
  const PlacementUnitData record{
      .ID = StageUnitScript::SUPPLY_BOX_UNIT_ID, .S = 1, .PX = spot.PX, .PZ = spot.PZ, .RY = spot.RY};
  const GameObject box = hub()->placementmanager->InitMobObject(record, 0, nullptr);
  if (!box) return;

  box->get<StageAIHandler>()->startMobMove();

  if (!hub()->AppearEffect) return;
  const GameObject effect = copy(hub()->AppearEffect, Place{box->position()}, box->parent());
  if (const float time = effect->get<FxEffect>()->_totalTime; time > 0) destroyAfter(effect, time);
}

MapJsonManager::SupplyBoxLocationData MapSettingManager::GetRandomSupplyBoxPosition() const {
  if (save.SL.empty()) return {};
  return save.SL[std::size_t(randomInt(0, int(save.SL.size())))];
}

void MapSettingManager::SetDialog(const GameObject& unit) {
  const StageUnitScript& row = *unit->get<StageUnitStatus>()->getUnit();
  if (Unit::isMobKind(row.kind)) unit->add<MobDialog>()->SetData(DialogScript::GET(row.hero_dec_group));
}
