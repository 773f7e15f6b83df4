// Gives access to the main parts of the running battle. Each mode has a factory of its own, which creates and connects
// them.
#pragma once

#include <memory>

#include "battle/loading/stage_resource_manager.h"
#include "core/base/game_object.h"
#include "engine/base/event.h"

class CameraManager;
class HeroData;
class ISettingManager;
class MapSettingManager;
class StageAnimationHandler;
class StageHeroManager;
class StagePlayController;

class IFactoryManager {
 public:
  virtual ~IFactoryManager() = default;
  virtual void Init(const GameObject& parent) = 0;  // `parent` is the battle screen's object
  virtual void Dispose() = 0;
};

// A mode's Init is a few lines:
//   wire(parent, WorldCameraManager::classInfo(), StageHeroManager::classInfo());
//   countDown();
class FactoryManager : public engine::Object, public IFactoryManager {
 public:
  // nullptr before the first battle. The factory is kept until the next battle begins, also in the lobby.
  static engine::Ref<FactoryManager> Instance() { return _instance.get(); }
  static void SetFactorMananger(std::unique_ptr<FactoryManager> factory);

  void Dispose() override { OnPlaySlowDeathEvent.remove(slowDeathListener); }

  engine::Ref<StageResourceManager> ResourceManager;
  engine::Ref<::CameraManager> CameraManager;
  engine::Ref<StageHeroManager> HeroManager;
  engine::Ref<MapSettingManager> SettingManager;
  engine::Ref<StagePlayController> PlayController;  // nullptr while the battle is set up

  // Raised when a hero, monster or boss dies, but not for summoned units, so that the mode can show the death in slow
  // motion. The attacker may be nullptr.
  using Hero = engine::SharedRef<HeroData>;
  engine::Event<engine::Ref<StageAnimationHandler>, Hero> OnPlaySlowDeathEvent;
  void OnPlaySlowDeath(const engine::Ref<StageAnimationHandler>& dying, const Hero& attacker) const {
    OnPlaySlowDeathEvent(dying, attacker);
  }

 protected:
  // Separate from Init, so that a similar mode can override this alone.
  virtual std::unique_ptr<ISettingManager> makeSetUp() const = 0;
  // Handles OnPlaySlowDeathEvent.
  virtual void PlaySlowDeath(const engine::Ref<StageAnimationHandler>& /*dying*/, const Hero& /*attacker*/) const {}

  void wire(const GameObject& parent, const engine::ClassInfo& camera, const engine::ClassInfo& heroes);
  void countDown() const;  // starts the time limit, at whose end the battle is lost
  // Plays the death in slow motion, with a banner.
  void dieWithBanner(const engine::Ref<StageAnimationHandler>& dying, const Hero& attacker) const;

 private:
  static inline std::unique_ptr<FactoryManager> _instance;
  int slowDeathListener = 0;
};
