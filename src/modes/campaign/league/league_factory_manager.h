// Creates a battle of the league: five heroes against five. Each hero's death shows a banner.
#pragma once

#include "battle/loading/factory_manager.h"

class LeagueFactoryManager : public FactoryManager {
 public:
  void Init(const GameObject& parent) override;

 protected:
  std::unique_ptr<ISettingManager> makeSetUp() const override;
  void PlaySlowDeath(const engine::Ref<StageAnimationHandler>& dying, const Hero& attacker) const override;
};
