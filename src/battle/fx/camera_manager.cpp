/*
 * Keeps the mode of the battle cameras and supplies the moves with which a derived class frames
 * the field. `onCreated` looks up the cameras that the other methods use, so it has to come first;
 * `initData` then loads the stage's clip and sets the framing. Requests for the default, wave and
 * game modes go through `enter`, which brings back the main camera and stores the mode. Poses are
 * relative to the rig.
 */
#include "battle/fx/camera_manager.h"

#include <algorithm>
#include <cmath>

#include "app/game_master.h"
#include "battle/fx/actor_node.h"
#include "battle/fx/camera_effect_manager.h"
#include "battle/loading/factory_manager.h"
#include "core/assets/resources.h"
#include "core/ui/layer_canvas.h"
#include "engine/motion/clip_player.h"
#include "engine/scene/clock.h"
#include "engine/scene/world.h"
#include "engine/view/camera.h"

using namespace engine;

REGISTER(CameraManager)
REGISTER(StageSky)

namespace {

constexpr float zoomOutTurning = 0.05f;
constexpr float chainZoomTime = 0.5f;  // seconds in each direction
constexpr double afterWaveTime = 1;    // seconds in which the camera returns to the default pose
constexpr float backOfField = 6;       // units with a higher z count as at the back

// Returns 0 for `t` = 0, 1 for 1 and 0 for 2; steep at both ends.
float punch(float t) { return clamp01(1 - std::pow(t - 1, 6.f)); }

}  // namespace

void CameraManager::onCreated() {
  mainCameraObject = object().find("MainCamera");
  UICameraObject = object().find("UICamera");
  PopupCameraObject = object().find("PopupCamera");
  const GameObject clipPlayer = object().parent()->findByName("CameraAni");
  cameraAnimation = clipPlayer->get<ClipPlayer>();
  skillCameraObject = clipPlayer->find("CameraParent/SkillCamera");

  mainCamera = mainCameraObject->get<Camera>();
  skillCamera = skillCameraObject->get<Camera>();
  uiCamera = UICameraObject->get<Camera>();
  popupCamera = PopupCameraObject->get<Camera>();

  if (const Ref<StageSky> stage = findFirst<StageSky>()) {
    mainCamera->sky = stage->sky;
    mainCamera->horizon = stage->horizon;
  }
  // Stored after the stage's colours are applied, so that leaving the saving mode brings back
  // those and not the camera's own.
  defaultLook = {mainCamera->sky, mainCamera->horizon, uiCamera->mask};
  skillCamera->sky = mainCamera->sky;
  skillCamera->horizon = mainCamera->horizon;
  skillCamera->mask = defaultMainCameraCullingMask = mainCamera->mask;
}

void CameraManager::initData(int type) {
  battleCameraAnimation = Resources::Load<Clip>("BattleCameraAnimation_" + std::to_string(type));
  cameraType = type;
  initValue();
}

// Default framing, for one section of the map.
void CameraManager::initValue() {
  defaultCameraFov = 38;
  minHeroCameraFov = 18;
  maxHeroCameraFov = 45;
  chainCenterHeroCameraX = centerHeroCameraX1 = 11.5f;
  chainCenterHeroCameraZ = centerHeroCameraZ = 5.5f;
  minHeroCameraX = minHeroCameraZ = 0.5f;
  maxHeroCameraX = 23.5f;
  maxHeroCameraZ = 14.5f;
}

void CameraManager::init() {
  if (const Ref<CameraEffectManager> effects = mainCameraObject->get<CameraEffectManager>()) effects->init();
}

Ref<Camera> CameraManager::getMainCamera() const {
  return skillCameraObject && skillCameraObject->activeInTree() ? skillCamera : mainCamera;
}

// Copies world coordinates, because the two cameras hang under different parents. If `other` is
// the main camera itself, nothing changes.
void CameraManager::takePoseOf(const Camera& other) const {
  mainCameraObject->setPosition(other.object().position());
  mainCameraObject->setRotation(other.object().rotation());
  mainCamera->fieldOfView = other.fieldOfView;
}

// Switches from the skill camera to the main one, in the same pose, so that the picture doesn't jump.
void CameraManager::showMainCamera() const {
  // The pose has to be copied first: once the skill camera is off, `getMainCamera` returns the
  // main one, which would keep its old pose.
  takePoseOf(*getMainCamera());
  mainCameraObject->setActive(true);
  skillCameraObject->setActive(false);
}

// While the camera is fixed, `cameraMode` stays as it is and the new mode waits in
// `beforeCameraMode`, from which `SetCameraType` restores it.
void CameraManager::enter(CAMERA_MODE mode) {
  isGameCameraDue = false;  // the new mode replaces a pending game mode
  showMainCamera();
  (isFix ? beforeCameraMode : cameraMode) = mode;
}

// During a clip the request is only noted; `endCameraAni` clears `isCameraAni` and calls this
// again, which then enters the mode.
void CameraManager::playGameCamera() {
  isGameCameraDue = isCameraAni;
  if (!isGameCameraDue) enter(CAMERA_MODE_GAME);
}

void CameraManager::playDefaultCamera() {
  // Has to be checked before `enter` replaces the mode. Coming from a wave at game time 40, the
  // framing eases to the default pose until 41, even if the game mode is requested at 40.2.
  if (cameraMode == CAMERA_MODE_WAVE) default_lerp_time = gameClock().gameTime + afterWaveTime;
  enter(CAMERA_MODE_DEFAULT);
}

// Lets a running clip end first: the framing is paused during clips, so the main camera would show a still picture.
void CameraManager::playFixCamera() {
  if (!isCameraAni) showMainCamera();
  cameraMode = CAMERA_MODE_FIX;
}

// Toggles the stored choice, not `isFix`: a battle applies the choice only after its opening clip, and the player may
// change it before.
void CameraManager::switchCameraFix() {
  bool& choice = GameMaster::Instance()->isBattleCameraFix;
  choice = !choice;
  SetCameraType();
}

void CameraManager::SetCameraType() {
  if (isFix == GameMaster::Instance()->isBattleCameraFix) return;
  isFix = !isFix;
  if (!isFix) {
    cameraMode = beforeCameraMode;
    return;
  }
  // Has to come before `playFixCamera`, which overwrites `cameraMode`; otherwise the old mode
  // would be lost.
  beforeCameraMode = cameraMode;
  playFixCamera();
}

CameraManager::Pose CameraManager::pose() const { return {mainCameraObject->localPosition(), mainCamera->fieldOfView}; }

void CameraManager::blend(const Pose& from, const Pose& to, float part) const {
  mainCameraObject->setLocalPosition(lerp(from.position, to.position, part));
  mainCamera->fieldOfView = lerp(from.fov, to.fov, part);
}

void CameraManager::updateLerpMainCamera(Vec3 position, float fov) {
  switch (chainZoom) {
    case ChainZoom::In:
      ZoomTime += gameClock().realFrameTime;
      // The zoom has covered 98% of the way after 0.25 s, is complete at 0.5 s and back at the
      // start after 1 s. Later values are clamped to 0, so the camera rests there until the phase
      // changes.
      blend(chainZoomStart, chainZoomTarget, punch(ZoomTime / chainZoomTime));
      break;
    case ChainZoom::Out:  // in steps, because the target pose may change meanwhile
      // Dividing by the time left gives an even pace: with frames of 0.1 s the shares are 1/5,
      // 1/4, 1/3, 1/2 and 1. The cap stops a long last frame from overshooting.
      blend(pose(), {position, fov}, std::min(gameClock().frameTime / (chainZoomTime - ZoomTime), 1.f));
      ZoomTime += gameClock().frameTime;
      if (ZoomTime >= chainZoomTime) chainZoom = ChainZoom::None;
      break;
    case ChainZoom::None: blend(pose(), {position, fov}, easing); break;
  }
  const float turning = chainZoom == ChainZoom::Out ? zoomOutTurning : easing;
  mainCameraObject->setRotation(slerp(mainCameraObject->rotation(), defaultCameraRot, turning));
}

void CameraManager::playCameraZoomInForChainAttack(const GameObject& target) {
  // The default position is shifted by the target's offset from the chain centre: with a centre at
  // x = 11.5, a target at 13.5 moves the camera by 2. Height is ignored.
  const Vec3 inRig = target->position() - object().position();
  chainZoomTarget = {defaultCameraPos + Vec3(inRig.x - chainCenterHeroCameraX, 0, inRig.z - chainCenterHeroCameraZ),
                     defaultChainAttackScale * target->localScale().x};
  beginChainZoom(ChainZoom::In);
}

void CameraManager::beginChainZoom(ChainZoom phase) {
  chainZoom = phase;
  ZoomTime = 0;
  chainZoomStart = pose();
}

// Only x is made relative to the rig. The first point turns the inverted box upright: with limits
// 0.5 and 23.5, x = 10 makes both sides 10. A point beyond a limit stretches the box from there,
// so 30 gives 23.5 to 30.
void CameraManager::GetUnitPosition(Vec3 world, Box& box) const {
  const float x = world.x - object().position().x;
  box = {std::min(box.minX, x), std::max(box.maxX, x), std::min(box.minZ, world.z), std::max(box.maxZ, world.z),
         box.count + 1};
}

void CameraManager::RemoveSpecialCameraInPoints(Vec3 point) {
  // Compares exactly and removes one entry, so a point added twice has to be removed twice; an
  // unknown point is ignored.
  const auto found = std::ranges::find(SpecialCameraInPoints, point);
  if (found != SpecialCameraInPoints.end()) SpecialCameraInPoints.erase(found);
}

void CameraManager::offShakeCamera(Vec3 point) const { mainCameraObject->setLocalPosition(point); }

Vec3 CameraManager::getUICameraPos(Vec3 world) const {
  const Ref<Camera> camera = getMainCamera();
  return camera ? Vec3(canvasPoint(Vec2(camera->toScreen(world))), 0) : Vec3(0);
}

Vec3 CameraManager::getUnitPos(const GameObject& unit) {
  const Ref<ActorNode> nodes = unit->position().z > backOfField ? unit->get<ActorNode>() : nullptr;
  return (nodes ? nodes->GetNode(ActorNode::Type::ModelHead) : unit)->position();
}

void CameraManager::playHeroDieEffect(int race, bool) {
  if (const Ref<CameraEffectManager> effects = mainCameraObject->get<CameraEffectManager>())
    effects->playEffect(Unit::RACE(race));
}

void CameraManager::playMotionBlur() const { showEffect("MotionBlur", true); }

void CameraManager::stopMotionBlur() const { showEffect("MotionBlur", false); }

void CameraManager::SetCameraEnvironmentEffect(bool isOn) const { showEffect("Rain", isOn); }

// Switches the effect on or off on the main and the skill camera, where they have it.
void CameraManager::showEffect(const char* name, bool isOn) const {
  // Both cameras are switched, so that the effect lasts when the picture changes from one to the
  // other.
  for (const GameObject& camera : {mainCameraObject, skillCameraObject})
    if (const GameObject effect = camera->find(name)) effect->get<ScreenEffect>()->setEnabled(isOn);
}

void CameraManager::onSavingMode(bool on) {
  if (!mainCamera || !uiCamera) return;
  constexpr Color black = Color::rgb(0);
  mainCamera->sky = on ? black : defaultLook.sky;
  mainCamera->horizon = on ? black : defaultLook.horizon;
  mainCamera->mask = on ? layerMask({"light_set"}) : defaultMainCameraCullingMask;
  uiCamera->mask = on ? 0 : defaultLook.uiMask;
  if (on)
    LayerCanvas::hide(*this, {LayerCanvas::field, LayerCanvas::battle, LayerCanvas::story, LayerCanvas::menu,
                              LayerCanvas::chat});  // these are drawn above all cameras
  else
    LayerCanvas::show(*this);
  after(0, [this, on] { UICameraObject->setActive(!on); });
}
