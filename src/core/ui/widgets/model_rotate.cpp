#include "core/ui/widgets/model_rotate.h"

#include "engine/scene/scene_object.h"
#include "engine/ui/pointer.h"
#include "engine/view/camera.h"

using namespace engine;

REGISTER(ModelRotate)

void ModelRotate::onDragBegin(const PointerEvent& event) {
  Hero = rect->child(0);
  orgTouch = onGround(event);
}

void ModelRotate::onDrag(const PointerEvent& event) {
  const std::optional<Vec3> touch = onGround(event);
  if (Hero && touch && orgTouch)
    Hero->setLocalRotation(Hero->localRotation() * aboutAxis(axis::up, (orgTouch->x - touch->x) * ratio));
  orgTouch = touch;
}

std::optional<Vec3> ModelRotate::onGround(const PointerEvent& event) const {
  constexpr float unitsOfInterface = 100;  // units of the interface per unit on the ground
  if (!cam) return Vec3(event.position.x / unitsOfInterface, 0, 0);
  const Ray ray = cam->rayThrough(event.pixel);
  const std::optional<float> distance = ray.hitPlane(Vec3(0), axis::up);
  return distance ? std::optional(ray.at(*distance)) : std::nullopt;
}
