#include "modes/campaign/league/league_camera_manager.h"

#include <limits>

#include "battle/flow/current_battle.h"
#include "battle/numbers/stage_unit_status.h"
#include "battle/units/stage_unit_controller.h"
#include "data/tables/stage_unit_script.h"
#include "rules/league.h"

using namespace engine;

REGISTER(LeagueCameraManager)

namespace {

constexpr float approach = 10;  // additional shift of the camera along z when all heroes stand in one row

bool isFighting(const GameObject& unit) {
  if (!unit || !unit->activeInTree()) return false;
  const StageUnitStatus& status = *unit->get<StageUnitStatus>();
  return !Unit::isObject(status.getUnit()->kind) && !status.isEnd();
}

}  // namespace

void LeagueCameraManager::initValue() {
  DynamicCameraManager::initValue();
  minHeroCameraX = -league::arenaHalfX;
  maxHeroCameraX = league::arenaHalfX;
  minHeroCameraZ = -league::arenaHalfZ;
  maxHeroCameraZ = league::arenaHalfZ;
  start(SetCameraAnimationFirstFrame());
}

void LeagueCameraManager::onFrame() {
  if (isCameraAni || cameraNotUpdate) return;
  if (isFix)
    showWholeField();
  else if (cameraMode == CAMERA_MODE_DEFAULT)
    blend(pose(), {defaultCameraPos, maxHeroCameraFov}, easing);
  else if (cameraMode != CAMERA_MODE_NONE)
    updateCenterCamera();
}

void LeagueCameraManager::updateCenterCamera() {
  float nearest = std::numeric_limits<float>::max(), farthest = -nearest;
  targets.clear();
  for (const GameObject& unit : battle::units()->getAll(false, targets)) {
    if (!isFighting(unit)) continue;
    nearest = std::min(nearest, unit->localPosition().z);
    farthest = std::max(farthest, unit->localPosition().z);
  }
  const float spread = std::max(0.f, farthest - nearest) / (2 * league::arenaHalfZ);
  const float depth = (farthest + nearest) / 2 + (1 - spread) * approach;
  GetAllUnitPosition();
  follow(defaultCameraPos + Vec3(0, 0, depth), lerp(minHeroCameraFov, maxHeroCameraFov, clamp01(spread)));
}
