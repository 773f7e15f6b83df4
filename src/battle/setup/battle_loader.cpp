#include "battle/setup/battle_loader.h"

#include "battle/setup/factory_manager.h"
#include "core/game_master.h"
#include "engine/scene/scene_object.h"

namespace BattleLoader {

void Loader::CreateFactoryManager(const engine::Ref<engine::SceneObject>& parent) {
  auto factory = std::make_unique<FactoryManager>();
  factory->PlayController = parent->getOrAdd<StagePlayController>();
  factory->ResourceManager = parent->get<StageResourceManager>();
  FactoryManager::SetFactorMananger(std::move(factory));
  GameMaster::Instance()->hideLoadingPanel();
}

void WorldLoader::ExitEvent() { GameMaster::Instance()->SceneToStageView(); }
void LeagueLoader::ExitEvent() { GameMaster::Instance()->ToLeagueSelection(); }
void FriendlyLoader::ExitEvent() { GameMaster::Instance()->ToClanSelection(); }
void SummonLoader::ExitEvent() { GameMaster::Instance()->ToWarIslandSelection(); }
void DefenceLoader::ExitEvent() { GameMaster::Instance()->ToWarIslandSelection(); }
void ConquestLoader::ExitEvent() { GameMaster::Instance()->SceneToConquestMain(); }

}  // namespace BattleLoader
