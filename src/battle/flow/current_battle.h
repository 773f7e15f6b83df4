// The managers of the battle, for all that belongs to it. Each function returns none before the first battle; `->` on
// none throws, so what only runs in a battle needs no check. (`RunningBattle` in server/account.h is the server's.)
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

// Whether the player reads its result. Behind the lobby the last battle is kept, switched off.
inline bool isOver() { return play() && play()->activeAndEnabled() && play()->isOver; }

}  // namespace battle
