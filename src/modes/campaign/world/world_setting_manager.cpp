#include "modes/campaign/world/world_setting_manager.h"

#include "app/game_master.h"
#include "battle/ai/stage_unit_controller.h"
#include "battle/commands/command.h"
#include "battle/fx/environment_manager.h"
#include "battle/setup/flow/battle_links.h"
#include "battle/setup/flow/stage_play_controller.h"
#include "battle/setup/loading/factory_manager.h"
#include "battle/setup/loading/map_setting_manager.h"
#include "battle/setup/loading/placement_manager.h"
#include "battle/setup/story/event_scene_handler.h"
#include "core/base/mathfx.h"
#include "data/player/hero_data.h"
#include "engine/base/format.h"
#include "engine/scene/scene_object.h"
#include "net/services/firebase_manager.h"
#include "rewards/result/result_ui_manager.h"

using namespace engine;
using battle_links::hub;

namespace {

constexpr int gridColumns = 5;
constexpr int centreCellX = 2, centreCellZ = 4;

// A challenge raises all to its own rank. None when there is no such unit.
std::shared_ptr<HeroData> mapUnit(int id) {
  const TableRow<StageUnitScript> row = StageUnitScript::GET(id);
  if (!row) {
    logWarning(format("the map's unit {0} is unknown", id));
    return {};
  }
  const int rank = GameMaster::Instance()->IsChallenge ? StageUnitScript::GetChallengeRank() : row->hero_level;
  return std::make_shared<HeroData>(id, rank, 0);
}

// The cross needs a little more room at its four ends.
Vec3 correction(int gridId) {
  switch (gridId) {
    case 12: return {0, 0, -0.5f};
    case 20: return {-0.5f, 0, 0};
    case 24: return {0.5f, 0, 0};
    case 32: return {0, 0, 0.5f};
    default: return Vec3(0);
  }
}

}  // namespace

// Only challenges have weather.
void WorldSettingManager::Init(const Ref<MapSettingManager>& setUp) {
  manager = setUp;
  const GameMaster& master = *GameMaster::Instance();
  const TableRow<StageDataScript> stage = master.GetSelectedStageData();
  const std::size_t level = std::size_t(master.SelectedStageNow - 1);
  if (master.IsChallenge && stage && level < stage->EnvValue.size())
    hub().enviromentmanager->SetEnvValue(stage->Env, stage->EnvValue[level]);
}

std::string WorldSettingManager::GetMapFileName() const {
  const GameMaster& master = *GameMaster::Instance();
  return format(master.IsChallenge ? "{0}-challenge_{1}" : "{0}-{1}", master.SelectedStageID, master.SelectedStageNow);
}

Sequence WorldSettingManager::Loading() {
  const Ref<GameMaster> master = GameMaster::Instance();
  const LineupManager::Heroes lineup = LineupManager::Instance()->GetLineup(LineupManager::WORLD, false);
  const auto storyActors = StageEventScript::FindHeros(master->SelectedStageID, master->SelectedStageNow);
  for (const StageEventScript::Group& group : storyActors) {
    hub().stageEvent->PreloadingHero(group);
    co_await nextFrame();
  }

  sendTeams(lineup);
  for (const std::shared_ptr<HeroData>& hero : lineup)
    FirebaseManager::Instance()->Analytics->SendBattleEvent(FirebaseAnalytics::Category::World, hero);
}

void WorldSettingManager::sendTeams(const LineupManager::Heroes& lineup) const {
  const GameObject sender = manager->object();
  const std::string blue = MapSettingManager::GetHeroInfoToString(MapSettingManager::GetHeroInfos(lineup));
  Command::send(Command::HERO_INFO, sender, Command::commandBlueInfo, {blue});
  Command::send(Command::HERO_INFO, sender, Command::commandRedInfo);
  Command::send(Command::HERO_INFO, sender, Command::commandCRC, {Mathfx::DATA_CRC});
}

void WorldSettingManager::SettingRedTeam() { manager->LoadMapFile(GetMapFileName()); }

void WorldSettingManager::AddPlayController(const GameObject& parent) {
  parent->add<StagePlayController>()->SetStartSection();
}

Sequence WorldSettingManager::LoadingActor(PlacementUnitData record, int nextWave) {
  co_await nextFrame();
  const std::shared_ptr<HeroData> hero = mapUnit(record.ID);
  if (!hero) co_return;
  const Unit::KIND kind = hero->UNIT_SCRIPT->kind;
  const Ref<PlacementManager> placement = hub().placementmanager;
  const GameObject unit =
      kind == Unit::KIND::NPC ? placement->InitNPC(hero, record) : placement->InitMobObject(record, nextWave, hero);
  if (!unit) co_return;

  co_await nextFrame();
  MapSettingManager::PreloadUnit(*hero, unit);

  co_await nextFrame();
  if (kind == Unit::KIND::BOSS) {
    hub().unitController->boss = unit;
    hub().ResultUIManager->SetBossPrefabName(hero->UNIT_SCRIPT->prefab);
  }
  MapSettingManager::SetDialog(unit);
}

Sequence WorldSettingManager::LoadingInteraction(MapJsonManager::InteractionSpotLocationData spot, int id,
                                                 int nextWave) {
  co_await nextFrame();
  const std::shared_ptr<HeroData> hero = mapUnit(id);
  const GameObject unit = hub().placementmanager->InitInteraction(hero, Vec3(spot.PX, 0, spot.PZ), nextWave);
  if (!unit) co_return;

  co_await nextFrame();
  MapSettingManager::PreloadUnit(*hero, unit);
  co_await nextFrame();
}

// Rows are slanted: each column stands a fifth of a row further back.
Vec3 WorldSettingManager::GetHeroPosition(int gridId, bool, bool isCorrection) const {
  const Vec3 cell(gridId % gridColumns - centreCellX, 0, float(gridId) / gridColumns - centreCellZ);
  return isCorrection ? cell + correction(gridId) : cell;
}
