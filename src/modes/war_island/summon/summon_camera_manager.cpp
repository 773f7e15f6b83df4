#include "modes/war_island/summon/summon_camera_manager.h"

#include "core/assets/resources.h"
#include "engine/base/format.h"
#include "engine/motion/clip_player.h"
#include "engine/physics/collider.h"
#include "engine/scene/scene_object.h"

using namespace engine;

REGISTER(SummonCameraManager)

namespace {

constexpr float framedReach = 17.5f, framedDepth = 20;  // distances from the centre; framedDepth is to the back
constexpr float chainAttackFov = 4;

}  // namespace

void SummonCameraManager::initData(int type) {
  battleCameraAnimation = Resources::Load<Clip>(format("BattleCameraAnimation_{0}_{1}", type, bossModel));
  cameraType = type;
  initValue();
}

void SummonCameraManager::initValue() {
  DynamicCameraManager::initValue();
  start(SetCameraAnimationFirstFrame());
  minHeroCameraX = minHeroCameraZ = -framedReach;
  maxHeroCameraX = framedReach;
  maxHeroCameraZ = framedDepth;
  defaultChainAttackScale = chainAttackFov;
}

// The last point lies behind the boss, as seen from the camera, so that its head stays in view.
CameraManager::Box SummonCameraManager::GetAllUnitPosition() {
  Box box = DynamicCameraManager::GetAllUnitPosition();
  if (!supermonsterColl) return box;

  const SceneObject& boss = supermonsterColl->object();
  const Vec3 size = supermonsterColl->bounds().size();
  const Vec3 aside = boss.right() * (size.x / 2), ahead = boss.forward() * (size.z / 2);
  for (const Vec3& way : {aside, -aside, ahead, -ahead, axis::forward * size.x})
    GetUnitPosition(boss.position() + way, box);
  return box;
}
