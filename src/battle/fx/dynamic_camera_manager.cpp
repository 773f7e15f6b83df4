#include "battle/fx/dynamic_camera_manager.h"

#include <algorithm>
#include <cmath>
#include <limits>

#include "battle/ai/stage_ai_handler.h"
#include "battle/flow/current_battle.h"
#include "battle/flow/stage_play_controller.h"
#include "battle/fx/actor_node.h"
#include "battle/loading/map_setting_manager.h"
#include "battle/story/event_scene_handler.h"
#include "battle/units/stage_animation_handler.h"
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

constexpr float headHeight = 2;
constexpr float figureBreadth = 2.f / 3;  // share of the height
constexpr int rimPoints = 16;
// Area of the picture that the title, the heroes' slots and the margins leave free: distances from the middle, as
// shares of half the picture.
constexpr float roomAbove = 0.82f, roomBelow = 0.65f, roomAside = 0.94f;

// Computes from where a camera with this rotation sees all points. In the camera's own axes, each edge of the picture
// limits the position on one side; the limits get tighter the farther ahead the camera is.
class Sight {
 public:
  Sight(const std::vector<Vec3>& points, const Quat& rotation, float fov)
      : right(rotation * axis::right), up(rotation * axis::up), ahead(rotation * axis::forward) {
    const float half = std::tan(fov * pi / 360), aspect = Camera::pictureSize().x / Camera::pictureSize().y;
    above = half * roomAbove;
    below = half * roomBelow;
    aside = half * aspect * roomAside;
    for (const Vec3& point : points) {
      const float x = dot(point, right), y = dot(point, up), z = dot(point, ahead);
      fromLeft = std::max(fromLeft, x - aside * z);
      fromRight = std::min(fromRight, x + aside * z);
      fromBelow = std::max(fromBelow, y - above * z);
      fromAbove = std::min(fromAbove, y + below * z);
    }
    nearest = std::min((fromRight - fromLeft) / (2 * aside), (fromAbove - fromBelow) / (above + below));
  }

  // Returns the closest position from which all points are visible. The lowest point is then at the lower edge of the
  // free area.
  Vec3 nearestPlace() const { return at((fromLeft + fromRight) / 2, fromAbove - below * nearest, nearest); }
  // Returns the position nearest to `wanted` from which all points are visible.
  Vec3 placeNextTo(Vec3 wanted) const {
    const float z = std::min(dot(wanted, ahead), nearest);
    return at(within(fromLeft + aside * z, dot(wanted, right), fromRight - aside * z),
              within(fromBelow + above * z, dot(wanted, up), fromAbove - below * z), z);
  }

 private:
  Vec3 at(float x, float y, float z) const { return right * x + up * y + ahead * z; }
  // Not std::clamp: at the nearest position the limits are equal, or cross by a rounding error.
  static float within(float least, float value, float most) { return std::max(least, std::min(value, most)); }

  Vec3 right, up, ahead;
  float above = 0, below = 0, aside = 0;  // extent of the view to each side, per unit of distance
  static constexpr float far = std::numeric_limits<float>::max();
  float fromLeft = -far, fromRight = far, fromBelow = -far, fromAbove = far;
  float nearest = 0;
};

}  // namespace

void DynamicCameraManager::initValue() {
  CameraManager::initValue();
  init();

  const MapJsonManager::CameraData& data = battle::mapSetting()->cameraData.value();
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
    case CAMERA_MODE_FIX: return showWholeField();
    case CAMERA_MODE_NONE: return;
  }
}

void DynamicCameraManager::showWholeField() {
  const Box field = emptyBox();  // inverted: its minima are the upper limits
  const Vec3 half{(field.minX - field.maxX) / 2, 0, (field.minZ - field.maxZ) / 2};
  std::vector<Vec3> rim;
  for (int i = 0; i < rimPoints; ++i) {
    const float angle = 2 * pi * float(i) / rimPoints;
    Vec3 way(std::cos(angle), 0, std::sin(angle));
    if (!isFieldRound()) way /= std::max(std::abs(way.x), std::abs(way.z));
    const Vec3 foot = field.centre() + half * way;
    rim.insert(rim.end(), {foot, foot + axis::up * headHeight});
  }
  updateLerpMainCamera(Sight(rim, defaultCameraRot, maxHeroCameraFov).nearestPlace(), maxHeroCameraFov);
}

void DynamicCameraManager::updateMainCameraDefault() { easeToDefault(); }

void DynamicCameraManager::easeToDefault() {
  blend(pose(), {defaultCameraPos, defaultCameraFov}, easing);
  mainCameraObject->setRotation(nlerp(mainCameraObject->rotation(), defaultCameraRot, easing));
}

// Centres the view on units that stand close together. The farther they spread over the field, the wider is the view,
// and the closer is the camera's position to the default one.
void DynamicCameraManager::updateMainCameraGame() {
  const Box units = GetAllUnitPosition();
  const Ref<StagePlayController> battle = battle::play();
  if (units.count == 0 || (battle && battle->isCameraDefault)) return;

  const Box field = emptyBox();
  const float room = field.radius() - default_distance;
  const float ratio = room > 0 ? std::max(0.f, units.radius() - default_distance) / room : 0;
  const Vec3 centre = lerp(Vec3(centerHeroCameraX1, 0, centerHeroCameraZ), field.centre(), ratio);
  const Vec3 wanted = defaultCameraPos + units.centre() - centre;
  follow(GetMinMaxCameraPosition(wanted, ratio), lerp(minHeroCameraFov, maxHeroCameraFov, ratio));
}

void DynamicCameraManager::follow(Vec3 wanted, float fov) {
  outlines.clear();
  const float start = object().position().x;
  const Vec3 right = defaultCameraRot * axis::right;
  const auto add = [this, start, right](Vec3 foot, float height) {
    foot.x -= start;
    const Vec3 crown = axis::up * height, side = right * (height * figureBreadth / 2);
    for (const Vec3& corner : {foot - side, foot + side, foot + crown - side, foot + crown + side})
      outlines.push_back(corner);
  };
  for (const Vec3& point : SpecialCameraInPoints) add(point, headHeight);
  for (const Vec3& actor : eventUnitPositions) add(actor, headHeight);
  for (const GameObject& unit : all) add(unit->position(), ActorNode::headHeightOf(*unit));
  if (!outlines.empty()) wanted = Sight(outlines, defaultCameraRot, fov).placeNextTo(wanted);
  updateLerpMainCamera(wanted, fov);
}

CameraManager::Box DynamicCameraManager::GetAllUnitPosition() {
  const StageResourceManager& hub = *battle::hub();
  Box box = emptyBox();

  eventUnitPositions.clear();
  if (hub.stageEvent) hub.stageEvent->GetInCameraUnitPositions(eventUnitPositions);
  for (const Vec3& actor : eventUnitPositions) GetUnitPosition(actor, box);
  for (const Vec3& point : SpecialCameraInPoints) GetUnitPosition(point, box);

  hub.unitController->getAllInCameraOut(all);
  std::erase_if(all, [](const GameObject& unit) {
    const StageAIHandler* const ai = StageAIHandler::of(unit);
    return !ai || (ai->isPause && ai->aniHandler->GetNowState() != ActorState::REVIVAL);
  });
  for (const GameObject& unit : all) GetUnitPosition(unit->position(), box);
  return box;
}

Sequence DynamicCameraManager::updateMainCameraZoomInGo(float endt) {
  const float from = mainCamera->fieldOfView;
  for (float time = 0; time < endt; time += gameClock().frameTime) {
    mainCamera->fieldOfView = lerp(from, pulseFov, std::sin(time / endt * pi));
    co_await nextFrame();
  }
}
