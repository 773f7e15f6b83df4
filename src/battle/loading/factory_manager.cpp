#include "battle/loading/factory_manager.h"

#include "battle/flow/stage_hero_manager.h"
#include "battle/fx/camera_manager.h"
#include "battle/loading/map_setting_manager.h"
#include "engine/scene/scene_object.h"

using namespace engine;

void FactoryManager::SetFactorMananger(std::unique_ptr<FactoryManager> factory) {
  if (auto* const outgoing = dynamic_cast<IFactoryManager*>(_instance.get())) outgoing->Dispose();
  _instance = std::move(factory);
}

void FactoryManager::wire(const GameObject& parent, const ClassInfo& camera, const ClassInfo& heroes,
                          std::unique_ptr<ISettingManager> setUp) {
  ResourceManager = parent->getInChildren<StageResourceManager>();
  CameraManager = static_cast<::CameraManager&>(parent->find("CameraManager")->add(camera));

  HeroManager = static_cast<StageHeroManager&>(parent->add(heroes));
  HeroManager->SetResourceManager(ResourceManager);
  HeroManager->init();

  SettingManager = parent->add<MapSettingManager>();
  SettingManager->Init(std::move(setUp));
}
