// What the factories of all modes share. A mode's Init is a few lines:
//   wireMode(parent, WorldCameraManager::classInfo(), StageHeroManager::classInfo());
//   countDown();
#pragma once

#include "battle/loading/factory_manager.h"
#include "core/base/game_object.h"

class ModeFactoryManager : public FactoryManager, public IFactoryManager {
 public:
  void Dispose() override { OnPlaySlowDeathEvent.remove(slowDeathListener); }

 protected:
  // Apart from Init, so that a mode's twin overrides this alone.
  virtual std::unique_ptr<ISettingManager> makeSetUp() const = 0;
  // Hears of every death.
  virtual void PlaySlowDeath(const engine::Ref<StageAnimationHandler>& /*dying*/, const Hero& /*attacker*/) const {}

  void wireMode(const GameObject& parent, const engine::ClassInfo& camera, const engine::ClassInfo& heroes);
  void countDown() const;  // the time limit, at whose end the battle is lost
  void dieWithBanner(const engine::Ref<StageAnimationHandler>& dying, const Hero& attacker) const;  // and slowly

 private:
  int slowDeathListener = 0;
};
