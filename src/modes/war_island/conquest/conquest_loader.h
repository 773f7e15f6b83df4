// How a conquest's battles present themselves to the battle screen: as a stage, a defence or a raid.
#pragma once

#include "battle/loading/battle_loader.h"
#include "engine/base/ref.h"

class ConquestScript;

namespace BattleLoader {

class ConquestLoader : public Loader {
 public:
  explicit ConquestLoader(int conquest_id);
  void InitTitleUI(BattleTitle& battleTitle) override;
  void InitMenu(BattleMenu& battleMenu) override;
  void CreateFactoryManager(const GameObject& parent) override;

 private:
  void leave() override;
  const char* exitQuestion() const;

  const engine::SharedRef<const ConquestScript> conquestScript;
};

}  // namespace BattleLoader
