// Short ways to what every step of a running battle asks for.
#pragma once

#include "battle/flow/stage_play_controller.h"
#include "battle/fx/camera_manager.h"
#include "battle/loading/factory_manager.h"
#include "battle/loading/map_setting_manager.h"
#include "battle/numbers/stage_unit_status.h"
#include "core/base/game_object.h"
#include "data/tables/stage_unit_script.h"
#include "engine/scene/scene_object.h"

namespace battle_links {

inline StageResourceManager& hub() { return *FactoryManager::Instance()->ResourceManager; }
inline const MapJsonManager::StageData& stage() { return FactoryManager::Instance()->SettingManager->stage; }
inline StagePlayController& play() { return *FactoryManager::Instance()->PlayController; }
inline CameraManager& camera() { return *FactoryManager::Instance()->CameraManager; }

inline Unit::KIND kindOf(const GameObject& unit) { return unit->get<StageUnitStatus>()->getUnit()->kind; }

}  // namespace battle_links
