// The backdrop of the lobby's views. While it is opaque, the camera doesn't paint the scene behind it.
#pragma once

#include "core/base/game_object.h"

namespace engine {
class Camera;
}

class SceneCurtain : public engine::Component {
  COMPONENT(SceneCurtain, engine::Component)

  engine::Ref<engine::Camera> camera;
  FIELDS(camera)

  void onFrame() override;
  void onDisabled() override;
};
