// Connects the world campaign to the battle screen: title, menu, factory and the way back.
#pragma once

#include "battle/loading/battle_loader.h"
#include "engine/base/ref.h"

class StageDataScript;

namespace BattleLoader {

class WorldLoader : public Loader {
 public:
  WorldLoader(int stage_id, int stage_now);
  void InitTitleUI(BattleTitle& battleTitle) override;
  void InitMenu(BattleMenu& battleMenu) override;
  void CreateFactoryManager(const GameObject& parent) override;
  std::string titleOfRun(int wins, int defeats) const override;

 private:
  void leave() override;

  const engine::SharedRef<const StageDataScript> stageDataScript;
};

}  // namespace BattleLoader
