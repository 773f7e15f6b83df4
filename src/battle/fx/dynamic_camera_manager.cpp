#include "battle/fx/dynamic_camera_manager.h"

#include <algorithm>
#include <cmath>

#include "battle/ai/stage_ai_handler.h"
#include "battle/flow/stage_play_controller.h"
#include "battle/loading/factory_manager.h"
#include "battle/loading/map_setting_manager.h"
#include "battle/story/event_scene_handler.h"
#include "battle/units/stage_unit_controller.h"
#include "engine/scene/clock.h"
#include "engine/scene/scene_object.h"
#include "engine/view/camera.h"

using namespace engine;

REGISTER(DynamicCameraManager)
REGISTER(WorldCameraManager)

namespace {

constexpr float chainAttackFov = 12;
constexpr float pulseFov = 16;

}  // namespace

void DynamicCameraManager::initValue() {
  CameraManager::initValue();
  init();

  const MapJsonManager::CameraData& data = FactoryManager::Instance()->SettingManager->cameraData.value();
  defaultCameraPos = {data.DefaultCameraPositionX, data.DefaultCameraPositionY, data.DefaultCameraPositionZ};
  defaultCameraRot = fromEuler(data.DefaultCameraRotationX, data.DefaultCameraRotationY, data.DefaultCameraRotationZ);
  defaultCameraFov = data.DefaultCameraFOV;
  minHeroCameraFov = data.MinCameraFOV;
  maxHeroCameraFov = data.MaxCameraFOV;
  chainCenterHeroCameraX = centerHeroCameraX1 = data.CenterUnitPositionX;
  chainCenterHeroCameraZ = centerHeroCameraZ = data.CenterUnitPositionZ;
  default_distance = data.ZoomInRadius;
  defaultChainAttackScale = chainAttackFov;
  hasCameraData = true;

  mainCameraObject->setLocalPosition(defaultCameraPos);
  mainCameraObject->setRotation(defaultCameraRot);
  playDefaultCamera();
}

void DynamicCameraManager::onFrame() {
  if (!hasCameraData || isCameraAni || cameraNotUpdate) return;
  switch (gameClock().gameTime < default_lerp_time ? CAMERA_MODE_DEFAULT : cameraMode) {
    case CAMERA_MODE_DEFAULT: return updateMainCameraDefault();
    case CAMERA_MODE_WAVE: return easeToDefault();
    case CAMERA_MODE_GAME: return updateMainCameraGame();
    case CAMERA_MODE_FIX: return updateLerpMainCamera(defaultCameraPos, maxHeroCameraFov);
    case CAMERA_MODE_NONE: return;
  }
}

void DynamicCameraManager::updateMainCameraDefault() { easeToDefault(); }

void DynamicCameraManager::easeToDefault() {
  blend(pose(), {defaultCameraPos, defaultCameraFov}, easing);
  mainCameraObject->setRotation(nlerp(mainCameraObject->rotation(), defaultCameraRot, easing));
}

// As the units spread, the view widens and its centre slides toward that of the field.
void DynamicCameraManager::updateMainCameraGame() {
  const Box units = GetAllUnitPosition();
  const Ref<StagePlayController> battle = FactoryManager::Instance()->PlayController;
  if (units.count == 0 || (battle && battle->isCameraDefault)) return;

  const Box field = emptyBox();
  const float room = field.radius() - default_distance;
  const float ratio = room > 0 ? std::max(0.f, units.radius() - default_distance) / room : 0;
  const Vec3 centre = lerp(Vec3(centerHeroCameraX1, 0, centerHeroCameraZ), field.centre(), ratio);
  const Vec3 wanted = defaultCameraPos + units.centre() - centre;
  updateLerpMainCamera(GetMinMaxCameraPosition(wanted, ratio), lerp(minHeroCameraFov, maxHeroCameraFov, ratio));
}

CameraManager::Box DynamicCameraManager::GetAllUnitPosition() {
  const StageResourceManager& hub = *FactoryManager::Instance()->ResourceManager;
  Box box = emptyBox();

  eventUnitPositions.clear();
  if (hub.stageEvent) hub.stageEvent->GetInCameraUnitPositions(eventUnitPositions);
  for (const Vec3& actor : eventUnitPositions) GetUnitPosition(actor, box);
  for (const Vec3& point : SpecialCameraInPoints) GetUnitPosition(point, box);

  hub.unitController->getAllInCameraOut(all);
  for (const GameObject& unit : all) {
    const StageAIHandler* const ai = StageAIHandler::of(unit);
    if (ai && !ai->isPause) GetUnitPosition(unit->position(), box);
  }
  return box;
}

Sequence DynamicCameraManager::updateMainCameraZoomInGo(float endt) {
  const float from = mainCamera->fieldOfView;
  for (float time = 0; time < endt; time += gameClock().frameTime) {
    mainCamera->fieldOfView = lerp(from, pulseFov, std::sin(time / endt * pi));
    co_await nextFrame();
  }
}
