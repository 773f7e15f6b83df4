// Turns a model on its stand as the player drags over this element.
#pragma once

#include "core/base/game_object.h"
#include "engine/base/math.h"

class ModelRotate : public engine::Component {
  COMPONENT(ModelRotate, engine::Component)

  GameObject rect;                  // the stand; its first child is the model
  engine::Ref<engine::Camera> cam;  // that shows the model; none for one in a Showcase
  float ratio = 100;                // degrees for each unit along the ground
  FIELDS(rect, cam, ratio)

  void onDragBegin(const engine::PointerEvent& event) override;
  void onDrag(const engine::PointerEvent& event) override;

 private:
  std::optional<engine::Vec3> onGround(const engine::PointerEvent& event) const;

  GameObject Hero;
  std::optional<engine::Vec3> orgTouch;  // where the last drag was
};
