// Turns a model on its stand as the player drags over this element.
#pragma once

#include "engine/base/math.h"
#include "engine/scene/component.h"

namespace engine {
class Camera;
}

class ModelRotate : public engine::Component {
  COMPONENT(ModelRotate, engine::Component)

  engine::Ref<engine::SceneObject> rect;  // the stand; its first child is the model
  engine::Ref<engine::Camera> cam;        // that shows the model
  float ratio = 100;                      // degrees for each unit along the ground
  FIELDS(rect, cam, ratio)

  void onDragBegin(const engine::PointerEvent& event) override;
  void onDrag(const engine::PointerEvent& event) override;

 private:
  std::optional<engine::Vec3> onGround(const engine::PointerEvent& event) const;

  engine::Ref<engine::SceneObject> Hero;
  std::optional<engine::Vec3> orgTouch;  // where the last drag was
};
