#include "modes/campaign/league/league_loader.h"

#include "app/game_master.h"
#include "core/tables/lang.h"
#include "core/tables/written.h"
#include "data/player/user_record.h"
#include "engine/base/format.h"
#include "modes/campaign/league/league_factory_manager.h"

namespace BattleLoader {

namespace {

GameMaster& master() { return *GameMaster::Instance(); }
bool isReplay() { return master().Mode == CommandModes::REPLAY; }

const Entry entry(GameMaster::LEAGUE, [] { return BattleMode{.isDuel = true, .isLeague = true}; }, make<LeagueLoader>);

}  // namespace

void LeagueLoader::InitMenu(BattleMenu& battleMenu) {
  bindMenu(
      battleMenu, isReplay() ? plainQuestion : pvpQuestion, [] { master().SceneToLeagueWithQuestion(); },
      [] { master().SceneToLeague(false); });
}

void LeagueLoader::CreateFactoryManager(const GameObject& parent) {
  install(parent, std::make_unique<LeagueFactoryManager>());
}

std::string LeagueLoader::titleOfRun(int, int) const {
  return titled("LEAGUE", engine::format(Lang::MSG("BATTLE_RESULT_POINT"), written(UserRecord::Instance()->LeagueWP)));
}

void LeagueLoader::leave() {
  if (!isReplay()) LineupManager::Instance()->ClearEnemy(LineupManager::ENEMY::LEAGUE);
  master().ToLeagueSelection();
}

}  // namespace BattleLoader
