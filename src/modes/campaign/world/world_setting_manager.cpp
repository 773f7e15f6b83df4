#include "modes/campaign/world/world_setting_manager.h"

#include "app/game_master.h"
#include "battle/flow/current_battle.h"
#include "battle/flow/stage_play_controller.h"
#include "battle/flow/stage_start_scene.h"
#include "battle/loading/map_setting_manager.h"
#include "battle/story/event_scene_handler.h"
#include "battle/terrain/environment_manager.h"
#include "data/tables/stage_unit_script.h"
#include "engine/base/format.h"
#include "engine/scene/scene_object.h"
#include "rewards/result/result_ui_manager.h"

using namespace engine;
using battle::hub;

namespace {

constexpr int centreCellX = 2, centreCellZ = 4;

}  // namespace

// Only challenges have weather.
void WorldSettingManager::Init(const Ref<MapSettingManager>& setUp) {
  manager = setUp;
  const GameMaster& master = *GameMaster::Instance();
  const TableRow<StageDataScript> stage = master.GetSelectedStageData();
  const std::size_t level = std::size_t(master.SelectedStageNow - 1);
  if (master.IsChallenge && stage && level < stage->EnvValue.size())
    hub()->enviromentmanager->SetEnvValue(stage->Env, stage->EnvValue[level]);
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
    hub()->stageEvent->PreloadingHero(group);
    co_await nextFrame();
  }

  sendTeams(lineup);
  tellAnalytics(FirebaseAnalytics::Category::World, lineup);
}

void WorldSettingManager::AddPlayController(const GameObject& parent) {
  const Ref<StagePlayController> battle = parent->add<StagePlayController>();
  battle->SetStartSection();
  battle->titleCard = StageStartScene::show(parent);  // the loading panel fades onto it
}

// In a challenge all units that the map places have the challenge's rank.
int WorldSettingManager::unitRank(const StageUnitScript& unit, int) const {
  return GameMaster::Instance()->IsChallenge ? StageUnitScript::GetChallengeRank() : unit.hero_level;
}

// Many stages only have a middle boss.
void WorldSettingManager::onPlaced(const StageUnitScript& unit, const GameObject&) {
  if (unit.IsBossTypeHPGauge()) hub()->ResultUIManager->SetBossPrefabName(unit.prefab);
}

// Rows are slanted: each column is shifted along z by a fifth of the distance between rows.
Vec3 WorldSettingManager::GetHeroPosition(int gridId, bool, bool isCorrection) const {
  const Vec3 cell(gridId % gridColumns - centreCellX, 0, float(gridId) / gridColumns - centreCellZ);
  return isCorrection ? cell + crossCorrection(gridId) : cell;
}
