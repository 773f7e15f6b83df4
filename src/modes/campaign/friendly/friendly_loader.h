// How friendly battles present themselves to the battle screen.
#pragma once

#include "battle/loading/battle_loader.h"

namespace BattleLoader {

class FriendlyLoader : public Loader {
 public:
  FriendlyLoader() : Loader(LineupManager::FRIENDLY, LineupManager::ENEMY::FRIENDLY) {}
  void InitTitleUI(BattleTitle&) override {}  // the players' names come with the teams
  void InitMenu(BattleMenu& battleMenu) override;
  void CreateFactoryManager(const GameObject& parent) override;
  std::string titleOfRun(int wins, int defeats) const override;

 private:
  void leave() override;
};

}  // namespace BattleLoader
