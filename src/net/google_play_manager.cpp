#include "net/google_play_manager.h"

#include "engine/scene/scene_object.h"

REGISTER(GooglePlayAchievement)
REGISTER(GooglePlayManager)

void GooglePlayManager::onCreated() { Achievement = object().add<GooglePlayAchievement>(); }
