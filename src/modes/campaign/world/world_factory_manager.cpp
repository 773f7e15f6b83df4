#include "modes/campaign/world/world_factory_manager.h"

#include "battle/flow/stage_hero_manager.h"
#include "battle/flow/stage_play_controller.h"
#include "battle/fx/dynamic_camera_manager.h"
#include "battle/units/stage_animation_handler.h"
#include "data/tables/stage_unit_script.h"
#include "engine/scene/scene_object.h"
#include "modes/campaign/world/world_setting_manager.h"

using namespace engine;

void WorldFactoryManager::Init(const GameObject& parent) {
  wire(parent, WorldCameraManager::classInfo(), StageHeroManager::classInfo());
  countDown();
}

std::unique_ptr<ISettingManager> WorldFactoryManager::makeSetUp() const {
  return std::make_unique<WorldSettingManager>();
}

// Shows each boss's death in slow motion, and that of a team's last unit.
void WorldFactoryManager::PlaySlowDeath(const Ref<StageAnimationHandler>& dying, const Hero& attacker) const {
  if (dying->script->kind == Unit::KIND::BOSS)
    dieWithBanner(dying, attacker);
  else if (dying->checkTeamDeath())
    dying->playSlowDeath();
}
