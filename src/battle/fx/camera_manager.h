// Controls the cameras of a battle. Its object "CameraManager", the rig, stands at the start of the current section.
// The main camera moves relative to it and eases toward the view of the current mode, unless a scripted sequence
// controls it.
#pragma once

#include <optional>
#include <vector>

#include "core/base/game_object.h"
#include "engine/base/math.h"
#include "engine/scene/layers.h"

class CameraManager : public engine::Component {
  COMPONENT(CameraManager, engine::Component)
  using Vec3 = engine::Vec3;

  GameObject mainCameraObject, skillCameraObject, UICameraObject, PopupCameraObject;
  engine::Ref<engine::Camera> mainCamera, skillCamera, uiCamera, popupCamera;
  engine::Ref<engine::Camera> getMainCamera() const;  // the skill camera while it is active, as during camera clips

  int cameraType = 0;            // the number of the stage's camera file
  bool cameraNotUpdate = false;  // the framing is paused: during a scripted sequence, or after the battle
  bool isCameraAni = false;      // a camera clip or a blend to the default pose is running
  bool isPlayCameraAni() const { return isCameraAni; }

  virtual void initData(int type);  // called once the camera file has been read
  virtual void initValue();
  virtual void init();

  // Modes. While the player has fixed the camera, a new mode is only stored for later.
  enum CAMERA_MODE {
    CAMERA_MODE_NONE = 0,
    CAMERA_MODE_DEFAULT = 1,  // the camera file's pose
    CAMERA_MODE_WAVE = 2,     // also the camera file's pose, on the way to the next section
    CAMERA_MODE_GAME = 3,     // follows the units
    CAMERA_MODE_FIX = 4,      // shows the whole field
  };
  CAMERA_MODE cameraMode = CAMERA_MODE_NONE;
  bool isFix = false;
  virtual void playGameCamera();  // takes effect after a running clip
  virtual void playDefaultCamera();
  virtual void playFixCamera();
  void playWaveCamera() { enter(CAMERA_MODE_WAVE); }
  void playNoneCamera() { enter(CAMERA_MODE_NONE); }
  virtual void switchCameraFix();
  void SetCameraType();  // applies the player's last choice of a fixed or free camera

  // Converts a point of the world to interface coordinates.
  Vec3 getUICameraPos(Vec3 world) const;
  Vec3 getPopupCameraPos(Vec3 world) const { return getUICameraPos(world); }  // all canvases share one plane
  static Vec3 getUnitPos(const GameObject& unit);  // for units at the back of the field: the head

  // Points that the camera keeps in view along with the units.
  void AddSpecialCameraInPoints(Vec3 point) { SpecialCameraInPoints.push_back(point); }
  void RemoveSpecialCameraInPoints(Vec3 point);

  // Unused. For effects that shake the main camera: UpdateOrgPos returns the position at which a shake begins,
  // offShakeCamera moves the camera back there.
  virtual Vec3 UpdateOrgPos(Vec3 point) const { return point; }
  void offShakeCamera(Vec3 point) const;

  // For a chain attack without its cut-scene: zooms in and back within a second of real time, then eases out to the
  // normal framing.
  void playCameraZoomInForChainAttack(const GameObject& target);
  void playCameraZoomOutForChainAttack() { beginChainZoom(ChainZoom::Out); }
  void stopCameraZoomOutForChainAttack() { beginChainZoom(ChainZoom::None); }

  // Visual effects.
  virtual void playHeroDieEffect(int race, bool isBlueTeam);
  void playMotionBlur() const;
  void stopMotionBlur() const;
  void SetCameraEnvironmentEffect(bool isOn) const;  // the rain effect
  void onSavingMode(bool on);                        // shows a black picture, to save battery
  engine::LayerMask defaultMainCameraCullingMask = engine::everyLayer;
  engine::LayerMask GetDefaultCameraCullingMask() const { return defaultMainCameraCullingMask; }

  // Scripted sequences that these functions start themselves.
  void playBattleCameraAnimation();
  void StartPartsDieCameraAnimation(const GameObject& core);
  void shakeCameraForSuperMonster();
  virtual void loseCameraForSuperMonster() {}

  // Scripted sequences that the caller has to start.
  engine::Sequence playBlendingBattleCameraAnimation(bool isBlending);
  engine::Sequence playBlendingToDefault();
  engine::Sequence SetCameraAnimationFirstFrame();
  engine::Sequence StartBossAppearCameraAnimation(GameObject boss, Vec3 position, float fov);
  engine::Sequence updateMainCameraZoomIn(GameObject go);  // the camera stays there until updateMainCameraZoomOut
  engine::Sequence updateMainCameraZoomOut();
  engine::Sequence playExitCamera();  // unused

  void onCreated() override;

 protected:
  // Pose of the main camera relative to the rig. The field of view is vertical, in degrees.
  struct Pose {
    Vec3 position{0};
    float fov = 0;
  };
  void showMainCamera() const;  // in place of the skill camera
  Pose pose() const;
  void blend(const Pose& from, const Pose& to, float part) const;
  static constexpr float easing = 0.1f;                 // share of the remaining distance covered in each frame
  void updateLerpMainCamera(Vec3 position, float fov);  // moves the main camera one frame's step toward this pose

  // Framing. Positions are relative to the rig.
  Vec3 defaultCameraPos{-8.5f, 16.2f, -17.1f};
  engine::Quat defaultCameraRot = engine::fromEuler(28, 35, 0);
  float defaultCameraFov = 16, minHeroCameraFov = 11, maxHeroCameraFov = 28;
  float centerHeroCameraX1 = 8, centerHeroCameraZ = 6.5f;  // the point that the default pose looks at
  float minHeroCameraX = -18.5f, maxHeroCameraX = 18.5f, minHeroCameraZ = -7.5f, maxHeroCameraZ = 7.5f;
  float default_distance = 3;    // while all units are within this radius, the field of view is the narrowest
  double default_lerp_time = 0;  // game time until which the camera eases to the default pose, whatever the mode
  std::vector<Vec3> SpecialCameraInPoints;

  // Bounding box of points on the ground. An empty one is inverted: its minima are the upper limits of the framing.
  struct Box {
    float minX, maxX, minZ, maxZ;
    int count = 0;
    Vec3 centre() const { return {(minX + maxX) / 2, 0, (minZ + maxZ) / 2}; }
    float radius() const { return engine::length(engine::Vec2(maxX - minX, maxZ - minZ)) / 2; }
  };
  Box emptyBox() const { return {maxHeroCameraX, minHeroCameraX, maxHeroCameraZ, minHeroCameraZ}; }
  void GetUnitPosition(Vec3 world, Box& box) const;  // adds a point to the box

  float defaultChainAttackScale = 8;  // field of view for a target of size 1
  float chainCenterHeroCameraX = 8, chainCenterHeroCameraZ = 8;

  engine::Ref<engine::Clip> battleCameraAnimation;

 private:
  enum class ChainZoom { None, In, Out };

  void enter(CAMERA_MODE mode);
  void beginChainZoom(ChainZoom phase);
  void showEffect(const char* name, bool isOn) const;

  bool startClip(const engine::Ref<engine::Clip>& clip) const;
  engine::Sequence showClip(engine::Ref<engine::Clip> clip);
  engine::Sequence playCameraAnimation(engine::Ref<engine::Clip> clip);
  engine::Sequence blendingCameraAnimation(engine::Ref<engine::Clip> clip, bool isBlending);
  void takePoseOf(const engine::Camera& other) const;
  engine::Sequence BlendingToDefault();
  void endCameraAni();
  engine::Sequence swingToPart(Vec3 part);
  engine::Sequence shake();

  engine::Ref<engine::ClipPlayer> cameraAnimation;
  CAMERA_MODE beforeCameraMode = CAMERA_MODE_NONE;
  bool isGameCameraDue = false;  // the game mode was requested during a clip
  engine::SequenceHandle shaking;

  ChainZoom chainZoom = ChainZoom::None;
  float ZoomTime = 0;  // seconds since the phase of `chainZoom` began
  Pose chainZoomStart, chainZoomTarget;
  std::optional<Pose> beforeStoryZoom;

  struct Look {
    engine::Color sky, horizon;
    engine::LayerMask uiMask = 0;
  } defaultLook;
};

// Component of a battle's scene that holds the colours of its sky, for the cameras.
class StageSky : public engine::Component {
  COMPONENT(StageSky, engine::Component)
  engine::Color sky, horizon;
  FIELDS(sky, horizon)
};
