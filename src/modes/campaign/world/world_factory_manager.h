// Creates a battle of the world campaign.
#pragma once

#include "battle/loading/factory_manager.h"

class WorldFactoryManager : public FactoryManager {
 public:
  void Init(const GameObject& parent) override;

 protected:
  std::unique_ptr<ISettingManager> makeSetUp() const override;
  void PlaySlowDeath(const engine::Ref<StageAnimationHandler>& dying, const Hero& attacker) const override;
};
