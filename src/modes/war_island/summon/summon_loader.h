// How the war island's raid presents itself to the battle screen.
#pragma once

#include "battle/loading/battle_loader.h"

namespace BattleLoader {

class SummonLoader : public Loader {
 public:
  SummonLoader() : Loader(LineupManager::SUMMON) {}
  void InitTitleUI(BattleTitle& battleTitle) override;
  void InitMenu(BattleMenu& battleMenu) override;
  void CreateFactoryManager(const GameObject& parent) override;
  std::string titleOfRun(int wins, int defeats) const override;

 private:
  void leave() override;
};

}  // namespace BattleLoader
