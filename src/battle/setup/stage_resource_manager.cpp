#include "battle/setup/stage_resource_manager.h"

#include "battle/ai/stage_unit_controller.h"
#include "core/sound_manager.h"
#include "engine/scene/scene_object.h"

REGISTER(StageResourceManager)
