// Wires a battle of the world campaign.
#pragma once

#include "battle/setup/loading/factory_manager.h"

class WorldFactoryManager : public FactoryManager, public IFactoryManager {
 public:
  void Init(const engine::Ref<engine::SceneObject>& parent) override;
  void Dispose() override { OnPlaySlowDeathEvent.remove(slowDeathListener); }

 private:
  void PlaySlowDeath(const engine::Ref<StageAnimationHandler>& dying, const Hero& attacker) const;

  int slowDeathListener = 0;
};
