#include "engine/ui/painting.h"

#include "engine/draw/painter.h"
#include "engine/ui/canvas.h"

namespace engine {

namespace {

Placement placementOf(const SceneObject& object) {
  const Vec3 position = object.position(), scale = object.scale();
  const Quat rotation = object.rotation();
  if (rotation == noRotation) return {{scale.x, 0}, {0, scale.y}, Vec2(position)};
  return {Vec2(rotation * Vec3(scale.x, 0, 0)), Vec2(rotation * Vec3(0, scale.y, 0)), Vec2(position)};
}

Rect boundsOf(const Rectangle& rectangle) {
  Vec2 low(std::numeric_limits<float>::max()), high(-low);
  for (const Vec3& corner : rectangle.corners()) {
    low = glm::min(low, Vec2(corner));
    high = glm::max(high, Vec2(corner));
  }
  return {low.x, low.y, high.x - low.x, high.y - low.y};
}

void draw(Painter& painter, const SceneObject& object, std::uint32_t layers) {
  const Rectangle* const rectangle = object.rectangle();
  if (!object.activeInTree() || !rectangle) return;
  const auto whole = painter.scope();
  const std::vector<Ref<Element>>& elements = rectangle->elements();
  for (const Ref<Element>& element : elements) {
    if (!element) continue;
    element->prepare(painter);
    if (element->clips()) painter.clip(boundsOf(*rectangle));
  }
  if (painter.opacity() <= 0) return;
  const auto drawParts = [&](void (Element::*part)(Painter&) const) {
    if (elements.empty() || !(layers >> object.layer & 1)) return;
    const auto own = painter.scope();
    painter.place(placementOf(object));
    for (const Ref<Element>& element : elements)
      if (element && (element->isEnabled() || element->isBackground())) ((*element).*part)(painter);
  };
  drawParts(&Element::draw);
  for (const auto& child : object.children()) draw(painter, *child, layers);
  drawParts(&Element::drawOver);
}

void drawCanvases(Painter& painter, bool overlays, std::uint32_t layers) {
  const auto scope = painter.scope();
  painter.place(Placement::at(canvasSize() / 2.f));
  for (const Ref<Canvas>& canvas : canvasesInOrder())
    if (canvas->isOverlay() == overlays) draw(painter, canvas->object(), layers);
}

}  // namespace

void drawOverlays(Painter& painter) { drawCanvases(painter, true, ~0u); }
void drawCameraCanvases(Painter& painter, std::uint32_t layers) { drawCanvases(painter, false, layers); }

}  // namespace engine
