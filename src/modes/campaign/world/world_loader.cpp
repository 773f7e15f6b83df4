#include "modes/campaign/world/world_loader.h"

#include "app/game_master.h"
#include "data/tables/stage_data_script.h"
#include "modes/campaign/world/world_factory_manager.h"

namespace BattleLoader {

namespace {

GameMaster& master() { return *GameMaster::Instance(); }

BattleMode describe() {
  const TableRow<StageDataScript> stage = master().GetSelectedStageData();
  return {.comesInWaves = stage && stage->Kind == StageDataScript::SURVIVAL, .isWorldStage = true};
}

std::unique_ptr<Loader> makeLoader() {
  return std::make_unique<WorldLoader>(master().SelectedStageID, master().SelectedStageNow);
}

const Entry entry(GameMaster::STAGE, describe, makeLoader);

}  // namespace

WorldLoader::WorldLoader(int stage_id, int /*stage_now*/)
    : Loader(LineupManager::WORLD), stageDataScript(StageDataScript::GET(stage_id)) {}

void WorldLoader::InitTitleUI(BattleTitle& battleTitle) {
  showSections(battleTitle, stageDataScript ? stageDataScript->Name : "");
}

void WorldLoader::InitMenu(BattleMenu& battleMenu) {
  bindMenu(battleMenu, pveQuestion, [] { master().SceneToWorldWithQuestion(); }, [] { master().SceneToWorld(false); });
}

void WorldLoader::CreateFactoryManager(const GameObject& parent) {
  install(parent, std::make_unique<WorldFactoryManager>());
}

std::string WorldLoader::titleOfRun(int, int) const { return titled("WORLD", master().GetSelectedStageData()->Name); }

void WorldLoader::leave() { master().SceneToStageView(); }

}  // namespace BattleLoader
