// Wires a battle of the world campaign.
#pragma once

#include "battle/setup/loading/factory_manager.h"
#include "core/base/game_object.h"

class WorldFactoryManager : public FactoryManager, public IFactoryManager {
 public:
  void Init(const GameObject& parent) override;
  void Dispose() override { OnPlaySlowDeathEvent.remove(slowDeathListener); }

 private:
  void PlaySlowDeath(const engine::Ref<StageAnimationHandler>& dying, const Hero& attacker) const;

  int slowDeathListener = 0;
};
