#include "modes/war_island/defence/defence_camera_manager.h"

#include <algorithm>

#include "core/assets/resources.h"
#include "engine/base/format.h"
#include "engine/motion/clip_player.h"
#include "modes/war_island/defence/defence_manager.h"

using namespace engine;

REGISTER(DefenceCameraManager)

namespace {

constexpr float framedReach = 13.5f;
constexpr float chainCentreShift = -2;  // distance along z
constexpr Vec2 closeLeeway{5, 10};      // movement along x and z at the closest zoom; none at the widest

}  // namespace

void DefenceCameraManager::initData(int type) {
  const char* const opening = DefenceManager::Instance()->playRoundStartEvent ? "event" : "normal";
  battleCameraAnimation = Resources::Load<Clip>(format("BattleCameraAnimation_{0}_{1}", type, opening));
  cameraType = type;
  initValue();
}

void DefenceCameraManager::initValue() {
  DynamicCameraManager::initValue();
  start(SetCameraAnimationFirstFrame());
  minHeroCameraX = minHeroCameraZ = -framedReach;
  maxHeroCameraX = maxHeroCameraZ = framedReach;
  chainCenterHeroCameraZ += chainCentreShift;
}

void DefenceCameraManager::updateMainCameraDefault() {
  blend(pose(), {defenceDefaultPosition, defaultCameraFov}, easing);
  mainCameraObject->setRotation(slerp(mainCameraObject->rotation(), defaultCameraRot, easing));
}

Vec3 DefenceCameraManager::GetMinMaxCameraPosition(Vec3 wanted, float ratio) const {
  const Vec2 leeway = closeLeeway * (1 - clamp01(ratio));
  const Vec3 way = wanted - defaultCameraPos;
  return defaultCameraPos + Vec3(std::clamp(way.x, -leeway.x, leeway.x), way.y, std::clamp(way.z, -leeway.y, leeway.y));
}
