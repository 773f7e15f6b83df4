// Connects the league to the battle screen: title, menu, factory and the way back.
#pragma once

#include "battle/loading/battle_loader.h"

namespace BattleLoader {

class LeagueLoader : public Loader {
 public:
  LeagueLoader() : Loader(LineupManager::LEAGUE, LineupManager::ENEMY::LEAGUE) {}
  void InitTitleUI(BattleTitle&) override {}  // commandLeagueInfo sets the players' names later
  void InitMenu(BattleMenu& battleMenu) override;
  void CreateFactoryManager(const GameObject& parent) override;
  std::string titleOfRun(int wins, int defeats) const override;

 private:
  void leave() override;
};

}  // namespace BattleLoader
