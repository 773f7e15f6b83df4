// How the league presents itself to the battle screen.
#pragma once

#include "battle/loading/battle_loader.h"

namespace BattleLoader {

class LeagueLoader : public Loader {
 public:
  LeagueLoader() : Loader(LineupManager::LEAGUE, LineupManager::ENEMY::LEAGUE) {}
  void InitTitleUI(BattleTitle&) override {}  // the players' names come with the teams
  void InitMenu(BattleMenu& battleMenu) override;
  void CreateFactoryManager(const GameObject& parent) override;
  std::string titleOfRun(int wins, int defeats) const override;

 private:
  void leave() override;
};

}  // namespace BattleLoader
