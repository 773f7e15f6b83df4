#include "modes/campaign/world/world_factory_manager.h"

#include "battle/ai/stage_ai_handler.h"
#include "battle/fx/dynamic_camera_manager.h"
#include "battle/fx/game_time_manager.h"
#include "battle/setup/flow/stage_hero_manager.h"
#include "battle/setup/flow/stage_play_controller.h"
#include "battle/units/stage_animation_handler.h"
#include "data/tables/stage_unit_script.h"
#include "engine/scene/scene_object.h"
#include "modes/campaign/world/world_setting_manager.h"

using namespace engine;

namespace {

constexpr float timeLimit = 300;  // seconds

}  // namespace

void WorldFactoryManager::Init(const GameObject& parent) {
  wire(parent, WorldCameraManager::classInfo(), StageHeroManager::classInfo(), std::make_unique<WorldSettingManager>());

  GameTimeManager& clock = *ResourceManager->gameTimeManager;
  clock.UpdateTimeEvent.add(&clock, &GameTimeManager::UpdateTime);
  clock.SetTimeLimit(timeLimit);

  slowDeathListener =
      OnPlaySlowDeathEvent.add([this](Ref<StageAnimationHandler> dying, Hero by) { PlaySlowDeath(dying, by); });
}

// For every boss, and for the last of a team.
void WorldFactoryManager::PlaySlowDeath(const Ref<StageAnimationHandler>& dying, const Hero& attacker) const {
  if (dying->script->kind == Unit::KIND::BOSS) {
    PlayController->bossDiePos = dying->object().position();
    dying->playSlowDeath();
    ResourceManager->popupDeathDirecing(dying->aihandler->IsBlueTeam(), dying->herodata, attacker);
  } else if (dying->checkTeamDeath()) {
    dying->playSlowDeath();
  }
}
