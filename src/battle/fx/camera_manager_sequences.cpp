// Scripted camera sequences. Clips and blends pause the framing by `isCameraAni`, the boss's and the stories' sequences
// by `cameraNotUpdate`.
#include <algorithm>
#include <cmath>

#include "battle/flow/current_battle.h"
#include "battle/fx/camera_manager.h"
#include "battle/fx/fx_effect_util.h"
#include "battle/fx/game_time_manager.h"
#include "battle/units/stage_animation_handler.h"
#include "engine/base/random.h"
#include "engine/motion/clip_player.h"
#include "engine/scene/clock.h"
#include "engine/scene/scene_object.h"
#include "engine/view/camera.h"

using namespace engine;

namespace {

// Durations in seconds of game time.
constexpr float blendTime = 0.5f;
constexpr float storyZoomTime = 1;
constexpr float shakeStep = 0.03f;

// Durations in seconds of real time, because the battle runs in slow motion meanwhile.
constexpr float bossApproachTime = 1.f / 3;
constexpr float bossPlainEntrance = 2;  // for a boss without an entrance clip
constexpr float bossStareTime = 1;
constexpr float partHoldTime = 0.2f;
constexpr float lastPartPause = 0.1f;

constexpr int shakes = 10;
constexpr float shakeRadius = 0.5f;
constexpr float exitFov = 19, exitFovStep = 0.07f;

// Offset of a story's close-up. Only its length is used; the direction is that of the stage's camera.
constexpr Vec3 zoomInbaseCameraPos{0, 20, -16.25f};
constexpr float zoomInCameraFov = 16;

}  // namespace

void CameraManager::playBattleCameraAnimation() { start(playCameraAnimation(battleCameraAnimation)); }

// The skill camera goes on showing the last frame, until a mode or a blend takes over.
Sequence CameraManager::playCameraAnimation(Ref<Clip> clip) {
  co_await showClip(clip);
  endCameraAni();
}

Sequence CameraManager::blendingCameraAnimation(Ref<Clip> clip, bool isBlending) {
  co_await showClip(clip);
  if (isBlending)
    co_await BlendingToDefault();
  else
    showMainCamera();
  endCameraAni();
}

Sequence CameraManager::playBlendingBattleCameraAnimation(bool isBlending) {
  co_await blendingCameraAnimation(battleCameraAnimation, isBlending);
  SetCameraType();
  playGameCamera();
}

Sequence CameraManager::playBlendingToDefault() {
  isCameraAni = true;
  co_await BlendingToDefault();
  endCameraAni();
}

// Shows the first frame of the battle's camera clip until a clip or a blend has ended.
Sequence CameraManager::SetCameraAnimationFirstFrame() {
  if (!startClip(battleCameraAnimation)) co_return;
  co_await seconds(1 / battleCameraAnimation->frameRate);
  isCameraAni = true;
  takePoseOf(*skillCamera);
  cameraAnimation->stop();
}

bool CameraManager::startClip(const Ref<Clip>& clip) const {
  if (!clip) return false;
  cameraAnimation->stop();
  // A clip moves only some of the nodes; the others must not stay where the previous clip left them.
  for (const GameObject& node : {GameObject(cameraAnimation->object()), skillCameraObject->parent(), skillCameraObject})
    node->resetLocal();
  if (!cameraAnimation->state(clip->name)) cameraAnimation->add(clip);
  cameraAnimation->play(clip->name, ClipPlayer::Stop::All);
  return true;
}

Sequence CameraManager::showClip(Ref<Clip> clip) {
  if (!startClip(clip)) co_return;
  isCameraAni = true;
  skillCameraObject->setActive(true);
  mainCameraObject->setActive(false);
  co_await seconds(clip->length);
}

Sequence CameraManager::BlendingToDefault() {
  showMainCamera();
  const Pose from = pose(), to{defaultCameraPos, defaultCameraFov};
  const Quat turned = mainCameraObject->rotation();
  for (float t = 0; t < 1;) {
    t += gameClock().frameTime / blendTime;
    blend(from, to, t);
    mainCameraObject->setRotation(nlerp(turned, defaultCameraRot, clamp01(t)));
    co_await nextFrame();
  }
}

void CameraManager::endCameraAni() {
  isCameraAni = false;
  if (isGameCameraDue) playGameCamera();
  if (isFix) showMainCamera();
}

// Slows the battle down, except for the boss, who moves at normal speed.
Sequence CameraManager::StartBossAppearCameraAnimation(GameObject boss, Vec3 position, float fov) {
  const Ref<GameTimeManager> clock = battle::hub()->gameTimeManager;
  const Ref<StageAnimationHandler> actor = boss ? boss->get<StageAnimationHandler>() : nullptr;
  const auto setBossSpeed = [&actor](float speed) {
    if (!actor) return;
    for (const Ref<ClipState>& clip : {actor->aniCome, actor->aniIdle})
      if (clip) clip->speed = speed;
  };
  cameraNotUpdate = true;
  const float comeTime = actor ? actor->playCome(0) : 0;  // at once, because this frame already shows the boss
  co_await nextFrame();
  clock->SetTimeType(GameTimeManager::BOSS_TIME, true);

  const Pose from = pose(), to{Vec3(position.x, defaultCameraPos.y, position.z), fov};
  for (float t = 0; t < 1;) {
    t += gameClock().realFrameTime / bossApproachTime;
    blend(from, to, t);
    co_await nextFrame();
    // Not earlier, because a new time scale only applies from the next frame on.
    setBossSpeed(1 / GameTimeManager::BOSS_TIME_VALUE);
  }
  co_await realSeconds((comeTime > 0 ? comeTime : bossPlainEntrance) - bossApproachTime);

  if (actor) actor->PlayAnimation(actor->aniIdle, ClipPlayer::Stop::All);
  co_await realSeconds(bossStareTime);

  clock->SetTimeType(GameTimeManager::BOSS_TIME, false);
  setBossSpeed(1);
  if (actor) actor->PlayAnimation(actor->aniMove, ClipPlayer::Stop::All);
  cameraNotUpdate = battle::isOver();
}

void CameraManager::StartPartsDieCameraAnimation(const GameObject& core) { start(swingToPart(core->position())); }

// Called when a part of a boss is destroyed. Moves to the boss, slowly at first, then faster, and resumes the framing
// after a moment. If the battle is over, the framing stops for good a little later.
Sequence CameraManager::swingToPart(Vec3 part) {
  cameraNotUpdate = true;
  Box box = emptyBox();
  GetUnitPosition(part, box);
  const Pose from = pose();
  const Pose to{defaultCameraPos + box.centre() - Vec3(centerHeroCameraX1, 0, centerHeroCameraZ), minHeroCameraFov / 2};
  for (float t = 0; t < 1;) {
    t += gameClock().realFrameTime * 10 * std::max(std::sin(t * pi / 2), 0.1f);
    blend(from, to, t);
    co_await nextFrame();
  }
  co_await realSeconds(partHoldTime);

  cameraNotUpdate = false;
  if (!battle::isOver()) co_return;
  co_await realSeconds(lastPartPause);
  cameraNotUpdate = true;
}

// Runs one shake at a time: a second one would take the shaken position for the rest position.
void CameraManager::shakeCameraForSuperMonster() {
  if (!shaking.running()) shaking = start(shake());
}

// Draws the random numbers even if shaking is switched off: with a fixed seed, the battle's next random decisions
// depend on how many were drawn.
Sequence CameraManager::shake() {
  const Vec3 rest = object().position();
  const float radius = FxEffectUtil::IsCameraShaken() ? shakeRadius : 0;
  for (int i = 0; i < shakes; ++i) {
    object().setPosition(rest + randomInSphere() * radius);
    co_await seconds(shakeStep);
  }
  co_await nextFrame();
  object().setPosition(rest);
}

Sequence CameraManager::updateMainCameraZoomIn(GameObject go) {
  cameraNotUpdate = true;
  beforeStoryZoom = pose();
  const Vec3 back = defaultCameraRot * axis::forward * -length(zoomInbaseCameraPos);
  for (float time = 0; go && time < storyZoomTime; time += gameClock().frameTime) {
    blend(pose(), {go->position() - object().position() + back, zoomInCameraFov}, time / storyZoomTime);
    co_await nextFrame();
  }
}

Sequence CameraManager::updateMainCameraZoomOut() {
  const Pose back = beforeStoryZoom.value_or(pose());
  for (float time = 0; time < storyZoomTime; time += gameClock().frameTime) {
    blend(pose(), back, time / storyZoomTime);
    co_await nextFrame();
  }
  cameraNotUpdate = battle::isOver();
}

Sequence CameraManager::playExitCamera() {
  cameraMode = CAMERA_MODE_NONE;
  while (mainCamera->fieldOfView < exitFov) {
    mainCamera->fieldOfView += exitFovStep;
    co_await nextPhysicsStep();
  }
}
