// The backdrop of the lobby's views. While it is opaque, the camera doesn't draw the scene behind it.
#include "core/base/game_object.h"
#include "engine/ui/canvas.h"
#include "engine/view/camera.h"

using namespace engine;

namespace {

class SceneCurtain : public Component {
  LOCAL_COMPONENT(SceneCurtain, Component)

  Ref<Camera> camera;
  FIELDS(camera)

  void onFrame() override { camera->setEnabled(object().get<CanvasGroup>()->alpha < 1); }
  void onDisabled() override {
    if (camera) camera->setEnabled(true);
  }
};

}  // namespace
