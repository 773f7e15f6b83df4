// Called with the copy of the settings that is going to be saved. Code that has changed settings temporarily puts the
// player's own values back into that copy.
#pragma once

#include "core/base/setting_manager.h"
#include "engine/base/event.h"

inline engine::Event<SettingManager::SettingData&> beforeSavingSettings;
