// Small components of the show room.
#pragma once

#include <optional>
#include <string>

#include "core/base/game_object.h"
#include "core/base/int_vector2.h"
#include "engine/base/math.h"

class FPSCounter;

class SceneShowRoomInit : public engine::Component {
  COMPONENT(SceneShowRoomInit, engine::Component)

  void onCreated() override;
};

// Moves the camera when the ground is dragged with the middle mouse button.
class SceneShowRoomCanvasDrag : public engine::Component {
  COMPONENT(SceneShowRoomCanvasDrag, engine::Component)

  engine::Ref<engine::Camera> MainCam;
  FIELDS(MainCam)

  void onFrame() override;

 private:
  std::optional<engine::Vec3> orgTouch;
};

// Shows the frame rate, and the model's name and numbers of vertices and triangles, in its object's text.
class ShowRoomInfo : public engine::Component {
  COMPONENT(ShowRoomInfo, engine::Component)

  void SetCharacter(const std::string& name, IntVector2 verticesAndTriangles);
  void SetInfo();

  void onStarted() override;
  void onFrame() override { SetInfo(); }

 private:
  engine::Ref<FPSCounter> _fpsCounter;
  std::string _name;
  IntVector2 _meshInfo;
};
