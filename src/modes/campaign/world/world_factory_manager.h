// Wires a battle of the world campaign.
#pragma once

#include "battle/loading/mode_factory_manager.h"

class WorldFactoryManager : public ModeFactoryManager {
 public:
  void Init(const GameObject& parent) override;

 protected:
  std::unique_ptr<ISettingManager> makeSetUp() const override;
  void PlaySlowDeath(const engine::Ref<StageAnimationHandler>& dying, const Hero& attacker) const override;
};
