// Where the parts of the running battle find each other. Each mode has a factory of its own, which wires its battle.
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
  virtual void Init(const GameObject& parent) = 0;  // the battle screen's object
  virtual void Dispose() = 0;
};

// A mode's Init is a few lines:
//   wire(parent, WorldCameraManager::classInfo(), StageHeroManager::classInfo());
//   countDown();
class FactoryManager : public engine::Object, public IFactoryManager {
 public:
  // None before the first battle. It stays until the next one, also in the lobby.
  static engine::Ref<FactoryManager> Instance() { return _instance.get(); }
  static void SetFactorMananger(std::unique_ptr<FactoryManager> factory);

  void Dispose() override { OnPlaySlowDeathEvent.remove(slowDeathListener); }

  engine::Ref<StageResourceManager> ResourceManager;
  engine::Ref<::CameraManager> CameraManager;
  engine::Ref<StageHeroManager> HeroManager;
  engine::Ref<MapSettingManager> SettingManager;
  engine::Ref<StagePlayController> PlayController;  // none until all units are placed

  // A unit dies: the mode decides whether that is worth slow motion. The attacker may be none.
  using Hero = engine::SharedRef<HeroData>;
  engine::Event<engine::Ref<StageAnimationHandler>, Hero> OnPlaySlowDeathEvent;
  void OnPlaySlowDeath(const engine::Ref<StageAnimationHandler>& dying, const Hero& attacker) const {
    OnPlaySlowDeathEvent(dying, attacker);
  }

 protected:
  // Apart from Init, so that a mode's twin overrides this alone.
  virtual std::unique_ptr<ISettingManager> makeSetUp() const = 0;
  // Hears of every death.
  virtual void PlaySlowDeath(const engine::Ref<StageAnimationHandler>& /*dying*/, const Hero& /*attacker*/) const {}

  void wire(const GameObject& parent, const engine::ClassInfo& camera, const engine::ClassInfo& heroes);
  void countDown() const;  // the time limit, at whose end the battle is lost
  void dieWithBanner(const engine::Ref<StageAnimationHandler>& dying, const Hero& attacker) const;  // and slowly

 private:
  static inline std::unique_ptr<FactoryManager> _instance;
  int slowDeathListener = 0;
};
