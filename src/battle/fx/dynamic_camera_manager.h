// The camera of every mode: keeps all who fight in sight, and the closer they stand, the nearer it comes.
#pragma once

#include "battle/fx/camera_manager.h"
#include "battle/units/units.h"

class DynamicCameraManager : public CameraManager {
  COMPONENT(DynamicCameraManager, CameraManager)

  void initValue() override;  // from the stage's camera file
  Vec3 UpdateOrgPos(Vec3) const override { return pose().position; }
  engine::Sequence updateMainCameraZoomInGo(float endt);  // narrows the view and widens it again

  void onFrame() override;

 protected:
  virtual void updateMainCameraDefault();
  void updateMainCameraGame();
  virtual Box GetAllUnitPosition();
  // Eases to the wanted place, or as near to it as one sees all of them, whole.
  void follow(Vec3 wanted, float fov);
  // Where the mode lets the camera go. `ratio` is 0 for units that stand close, 1 when they fill the field.
  virtual Vec3 GetMinMaxCameraPosition(Vec3 wanted, float /*ratio*/) const { return wanted; }
  // What a fixed camera sees: the ground on which units are framed, with whoever stands at its rim.
  void showWholeField();
  virtual bool isFieldRound() const { return true; }

 private:
  void easeToDefault();

  bool hasCameraData = false;
  // Whom it keeps in sight. These keep their memory from frame to frame.
  Units all;
  std::vector<Vec3> eventUnitPositions, outlines;
};

class WorldCameraManager : public DynamicCameraManager {
  COMPONENT(WorldCameraManager, DynamicCameraManager)

 protected:
  bool isFieldRound() const override { return false; }
};
