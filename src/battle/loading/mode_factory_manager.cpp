#include "battle/loading/mode_factory_manager.h"

#include "battle/ai/stage_ai_handler.h"
#include "battle/fx/game_time_manager.h"
#include "battle/loading/i_setting_manager.h"
#include "battle/units/stage_animation_handler.h"
#include "core/ui/ui_define.h"

using namespace engine;

void ModeFactoryManager::wireMode(const GameObject& parent, const ClassInfo& camera, const ClassInfo& heroes) {
  wire(parent, camera, heroes, makeSetUp());
  slowDeathListener =
      OnPlaySlowDeathEvent.add([this](Ref<StageAnimationHandler> dying, Hero by) { PlaySlowDeath(dying, by); });
}

void ModeFactoryManager::countDown() const {
  GameTimeManager& clock = *ResourceManager->gameTimeManager;
  clock.UpdateTimeEvent.add(&clock, &GameTimeManager::UpdateTime);
  clock.SetTimeLimit(UIDefine::BATTLE_TIME_LIMIT);
}

void ModeFactoryManager::dieWithBanner(const Ref<StageAnimationHandler>& dying, const Hero& attacker) const {
  dying->playSlowDeath();
  ResourceManager->popupDeathDirecing(dying->aihandler->IsBlueTeam(), dying->herodata, attacker);
}
