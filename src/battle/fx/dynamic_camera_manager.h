// Base class of all modes' battle cameras: keeps all fighting units in view, and comes nearer the closer together they
// stand.
#pragma once

#include "battle/fx/camera_manager.h"
#include "battle/units/units.h"

class DynamicCameraManager : public CameraManager {
  COMPONENT(DynamicCameraManager, CameraManager)

  void initValue() override;  // uses the values of the battle's camera file
  Vec3 UpdateOrgPos(Vec3) const override { return pose().position; }
  void playHeroDieEffect(int race, bool isBlueTeam) override {
    if (isBlueTeam) CameraManager::playHeroDieEffect(race, isBlueTeam);
  }
  engine::Sequence updateMainCameraZoomInGo(float endt);  // unused; zooms to a fixed field of view and back

  void onFrame() override;

 protected:
  virtual void updateMainCameraDefault();
  void updateMainCameraGame();
  virtual Box GetAllUnitPosition();
  // Eases toward the wanted position, or the nearest one from which all units are fully visible.
  void follow(Vec3 wanted, float fov);
  // Limits the camera's position to what the mode allows. `ratio` is 0 for units that stand close, 1 when they fill the
  // field.
  virtual Vec3 GetMinMaxCameraPosition(Vec3 wanted, float /*ratio*/) const { return wanted; }
  // For a fixed camera: eases toward a view of the whole field, including units that stand at its edge.
  void showWholeField();
  virtual bool isFieldRound() const { return true; }

 private:
  void easeToDefault();

  bool hasCameraData = false;
  // What to keep in view, collected in each frame. These are members so that their memory is reused.
  Units all;
  std::vector<Vec3> eventUnitPositions, outlines;
};

class WorldCameraManager : public DynamicCameraManager {
  COMPONENT(WorldCameraManager, DynamicCameraManager)

  // Also for the deaths of opponents.
  void playHeroDieEffect(int race, bool isBlueTeam) override { CameraManager::playHeroDieEffect(race, isBlueTeam); }

 protected:
  bool isFieldRound() const override { return false; }
};
