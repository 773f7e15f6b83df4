// The settings, as they are about to be written. Whoever has replaced some of them for a while puts back what the
// player has chosen.
#pragma once

#include "core/base/setting_manager.h"
#include "engine/base/event.h"

inline engine::Event<SettingManager::SettingData&> settingsToWrite;
