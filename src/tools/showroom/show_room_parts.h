// The show room's small helpers.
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

// The middle button drags the ground.
class SceneShowRoomCanvasDrag : public engine::Component {
  COMPONENT(SceneShowRoomCanvasDrag, engine::Component)

  engine::Ref<engine::Camera> MainCam;
  FIELDS(MainCam)

  void onFrame() override;

 private:
  std::optional<engine::Vec3> orgTouch;
};

// Tells the frame rate and what the model is made of, in the text beside it.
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
