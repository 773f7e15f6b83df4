// Access to the managers of the current battle. Each function returns an empty Ref before the first battle; `->` on it
// throws, so code that only runs in a battle needs no check.
#pragma once

#include "battle/flow/stage_play_controller.h"
#include "battle/fx/camera_manager.h"
#include "battle/loading/factory_manager.h"
#include "battle/loading/map_setting_manager.h"

namespace battle {

template <class Manager>
engine::Ref<Manager> managerAt(engine::Ref<Manager> FactoryManager::* manager) {
  const engine::Ref<FactoryManager> factory = FactoryManager::Instance();
  return factory ? (*factory).*manager : nullptr;
}

inline engine::Ref<StageResourceManager> hub() { return managerAt(&FactoryManager::ResourceManager); }
inline engine::Ref<StagePlayController> play() { return managerAt(&FactoryManager::PlayController); }
inline engine::Ref<CameraManager> camera() { return managerAt(&FactoryManager::CameraManager); }
inline engine::Ref<StageHeroManager> heroes() { return managerAt(&FactoryManager::HeroManager); }
inline engine::Ref<MapSettingManager> mapSetting() { return managerAt(&FactoryManager::SettingManager); }
inline engine::Ref<StageUnitController> units() { return hub() ? hub()->unitController : nullptr; }
inline engine::Ref<BattleTargetManager> targets() { return hub() ? hub()->targetmanager : nullptr; }

// Whether the battle has ended, and the player hasn't left it yet. The last battle is kept, inactive, while the player
// is in the lobby.
inline bool isOver() { return play() && play()->activeAndEnabled() && play()->isOver; }

}  // namespace battle
