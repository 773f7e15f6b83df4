// Where the parts of the running battle find each other.
#pragma once

#include <memory>

#include "battle/fx/camera_manager.h"
#include "battle/setup/stage_play_controller.h"
#include "battle/setup/stage_resource_manager.h"

class FactoryManager {
 public:
  // None before the first battle. It stays until the next one.
  static FactoryManager* Instance() { return current.get(); }
  static void SetFactorMananger(std::unique_ptr<FactoryManager> factory) { current = std::move(factory); }

  engine::Ref<StagePlayController> PlayController;
  engine::Ref<StageResourceManager> ResourceManager;
  engine::Ref<::CameraManager> CameraManager;

 private:
  static inline std::unique_ptr<FactoryManager> current;
};
