#include "modes/campaign/friendly/friendly_loader.h"

#include "app/game_master.h"
#include "core/tables/lang.h"
#include "engine/base/format.h"
#include "modes/campaign/friendly/friendly_battle.h"

namespace BattleLoader {

namespace {

GameMaster& master() { return *GameMaster::Instance(); }

const Entry entry(GameMaster::FRIENDLY, [] { return BattleMode{.isDuel = true}; }, make<FriendlyLoader>);

}  // namespace

void FriendlyLoader::InitMenu(BattleMenu& battleMenu) {
  bindMenu(
      battleMenu, plainQuestion, [] { master().SceneToFriendlyWithQuestion(); },
      [] { master().SceneToFriendly(false); });
}

void FriendlyLoader::CreateFactoryManager(const GameObject& parent) {
  install(parent, std::make_unique<FriendlyFactoryManager>());
}

std::string FriendlyLoader::titleOfRun(int wins, int defeats) const {
  return titled("FRIENDLY", engine::format("{0}{1} {2}{3}", wins, Lang::MSG("Win"), defeats, Lang::MSG("Lose")));
}

void FriendlyLoader::leave() {
  LineupManager::Instance()->ClearEnemy(LineupManager::ENEMY::FRIENDLY);
  master().ToClanSelection();
}

}  // namespace BattleLoader
