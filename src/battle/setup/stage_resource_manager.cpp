#include "battle/setup/stage_resource_manager.h"

#include "battle/ai/stage_unit_controller.h"
#include "battle/fx/environment_manager.h"
#include "battle/hud/battle_manager.h"
#include "battle/hud/chain_attack_manager.h"
#include "core/sound_manager.h"
#include "engine/scene/scene_object.h"

REGISTER(StageResourceManager)

void StageResourceManager::onCreated() {
  if (!soundMananger) soundMananger = SoundManager::instance();
}
