// Wires the battles of the league, the friendly duel, the war island and the conquest. So far all are alike: the
// player's line-up enters the arena, nobody comes to meet it, no time runs, and no result is reported.
#pragma once

#include "battle/setup/loading/factory_manager.h"
#include "core/base/game_object.h"
#include "data/player/lineup_manager.h"

class ArenaFactoryManager : public FactoryManager, public IFactoryManager {
 public:
  explicit ArenaFactoryManager(LineupManager::KIND lineup) : kind(lineup) {}
  void Init(const GameObject& parent) override;
  void Dispose() override {}

 private:
  const LineupManager::KIND kind;
};
