#include "net/google_play_manager.h"

#include "engine/device/services.h"
#include "engine/scene/scene_object.h"

REGISTER(GooglePlayAchievement)
REGISTER(GooglePlayManager)

void GooglePlayManager::onCreated() { Achievement = object().add<GooglePlayAchievement>(); }

void GooglePlayAchievement::ShowAchievementsUI() { engine::services().games->showAchievements(); }
