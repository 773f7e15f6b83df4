#include "battle/loading/factory_manager.h"

#include "battle/ai/stage_ai_handler.h"
#include "battle/flow/stage_hero_manager.h"
#include "battle/fx/camera_manager.h"
#include "battle/fx/game_time_manager.h"
#include "battle/loading/map_setting_manager.h"
#include "battle/units/stage_animation_handler.h"
#include "core/ui/ui_define.h"
#include "engine/scene/scene_object.h"

using namespace engine;

void FactoryManager::SetFactorMananger(std::unique_ptr<FactoryManager> factory) {
  if (_instance) _instance->Dispose();
  _instance = std::move(factory);
}

void FactoryManager::wire(const GameObject& parent, const ClassInfo& camera, const ClassInfo& heroes) {
  ResourceManager = parent->getInChildren<StageResourceManager>();
  CameraManager = static_cast<::CameraManager&>(parent->find("CameraManager")->add(camera));

  HeroManager = static_cast<StageHeroManager&>(parent->add(heroes));
  HeroManager->SetResourceManager(ResourceManager);
  HeroManager->init();

  SettingManager = parent->add<MapSettingManager>();
  SettingManager->Init(makeSetUp());
  slowDeathListener =
      OnPlaySlowDeathEvent.add([this](Ref<StageAnimationHandler> dying, Hero by) { PlaySlowDeath(dying, by); });
}

void FactoryManager::countDown() const {
  GameTimeManager& clock = *ResourceManager->gameTimeManager;
  clock.UpdateTimeEvent.add(&clock, &GameTimeManager::UpdateTime);
  clock.SetTimeLimit(UIDefine::BATTLE_TIME_LIMIT);
}

void FactoryManager::dieWithBanner(const Ref<StageAnimationHandler>& dying, const Hero& attacker) const {
  dying->playSlowDeath();
  ResourceManager->popupDeathDirecing(dying->aihandler->IsBlueTeam(), dying->herodata, attacker);
}
