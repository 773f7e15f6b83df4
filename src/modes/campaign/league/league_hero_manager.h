// The ten heroes of a duel: the player's in the first five slots, then the opponent's.
#pragma once

#include "battle/flow/stage_hero_manager.h"

class LeagueHeroManager : public StageHeroManager {
  COMPONENT(LeagueHeroManager, StageHeroManager)

  Units blueHeros, redHeros;  // by slot; nullptr for an empty one

  void init() override;
  void setHeros(const GameObject& g, int i) override;
  bool isSkillOK() const override { return !CheckRedDefeat() && !CheckBlueDefeat(); }
  bool CheckBlueDefeat() const override;
  bool CheckRedDefeat() const;
  Units GetChainAttackers(std::span<const int> ids, bool isBlue, LineupManager::ENEMY enemyKind) const override;
};
