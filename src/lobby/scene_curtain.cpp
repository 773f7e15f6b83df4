#include "lobby/scene_curtain.h"

#include "engine/ui/canvas.h"
#include "engine/view/camera.h"

using namespace engine;

REGISTER(SceneCurtain)

void SceneCurtain::onFrame() { camera->setEnabled(object().get<CanvasGroup>()->alpha < 1); }

void SceneCurtain::onDisabled() {
  if (camera) camera->setEnabled(true);
}
