// Rotates a model when the player drags over this element.
#pragma once

#include "core/base/game_object.h"
#include "engine/base/math.h"

class ModelRotate : public engine::Component {
  COMPONENT(ModelRotate, engine::Component)

  GameObject rect;                  // parent of the model, which is its first child
  engine::Ref<engine::Camera> cam;  // the camera that shows the model; nullptr for a model in a Showcase
  float ratio = 100;                // degrees per unit on the ground
  FIELDS(rect, cam, ratio)

  void onDragBegin(const engine::PointerEvent& event) override;
  void onDrag(const engine::PointerEvent& event) override;

 private:
  std::optional<engine::Vec3> onGround(const engine::PointerEvent& event) const;

  GameObject Hero;
  std::optional<engine::Vec3> orgTouch;  // position of the last drag event on the ground
};
