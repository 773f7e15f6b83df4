// Called before the settings are saved. Code that has changed settings temporarily restores the player's own values
// here.
#pragma once

#include "core/base/setting_manager.h"
#include "engine/base/event.h"

inline engine::Event<SettingManager::SettingData&> beforeSavingSettings;
