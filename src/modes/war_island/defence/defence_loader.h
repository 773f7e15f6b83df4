// Connects the war island's defence to the battle screen: title, menu, factory and the way back.
#pragma once

#include "battle/loading/battle_loader.h"

namespace BattleLoader {

class DefenceLoader : public Loader {
 public:
  DefenceLoader() : Loader(LineupManager::DEFENCE) {}
  void InitTitleUI(BattleTitle& battleTitle) override;
  void InitMenu(BattleMenu& battleMenu) override;
  void CreateFactoryManager(const GameObject& parent) override;
  std::string titleOfRun(int wins, int defeats) const override;

 private:
  void leave() override;
};

// Shows the title bar of a battle that has rounds.
void showRounds(BattleTitle& title, const std::string& name);

}  // namespace BattleLoader
