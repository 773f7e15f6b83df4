#include "battle/fx/camera_manager.h"

#include "engine/ui/canvas.h"
#include "engine/view/camera.h"

using namespace engine;

REGISTER(CameraManager)

Vec3 CameraManager::getUICameraPos(Vec3 world) const {
  const Ref<Camera> camera = Camera::main();
  return camera ? Vec3(canvasPoint(Vec2(camera->toScreen(world))), 0) : Vec3(0);
}
