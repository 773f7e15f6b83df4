// How the war island's defence presents itself to the battle screen.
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

// The title bar of a battle that goes in rounds.
void showRounds(BattleTitle& title, const std::string& name);

}  // namespace BattleLoader
