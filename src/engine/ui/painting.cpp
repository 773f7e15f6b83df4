/*
 * Composes the picture from cameras and canvases, and walks each canvas's tree of objects to paint
 * its elements. A canvas is drawn with the camera it belongs to, or as an overlay if it has none.
 * Within the tree, an object's own parts are drawn first, then its children, then the parts that
 * lie over them. Painter scopes keep placement and clipping from reaching beyond the step that set
 * them.
 */
#include "engine/ui/painting.h"

#include <algorithm>

#include "engine/draw/screen.h"
#include "engine/ui/canvas.h"
#include "engine/view/camera.h"

namespace engine {

namespace {

Placement placementOf(const SceneObject& object) {
  const Vec3 position = object.position(), scale = object.scale();
  const Quat rotation = object.rotation();
  // Without rotation the axes are just the scale, which saves two quaternion products.
  if (rotation == noRotation) return {{scale.x, 0}, {0, scale.y}, Vec2(position)};
  return {Vec2(rotation * Vec3(scale.x, 0, 0)), Vec2(rotation * Vec3(0, scale.y, 0)), Vec2(position)};
}

class ElementPainter {
 public:
  ElementPainter(Painter& painter, LayerMask layers) : painter_(painter), layers_(layers) {}

  void draw(const SceneObject& object) {
    if (!object.activeInTree() || !object.rectangle()) return;
    const auto scope = painter_.scope();
    for (const Ref<Element>& element : object.rectangle()->elements())
      if (element) element->prepare(painter_);
    // Checked after `prepare`, which gets the painter and so can change its opacity. An invisible
    // object takes its whole subtree with it.
    if (painter_.opacity() <= 0) return;
    drawParts(object, &Element::draw);
    drawChildren(object);
    drawParts(object, &Element::drawOver);
  }

 private:
  void drawParts(const SceneObject& object, void (Element::*part)(Painter&) const) {
    // The layer hides only the object's own parts; its children are still visited and judged by
    // their own layers.
    if (!isIn(layers_, object.layer)) return;
    // The placement must end before the children are drawn, because theirs is in canvas
    // coordinates too and not relative to the parent.
    const auto scope = painter_.scope();
    painter_.place(placementOf(object));
    for (const Ref<Element>& element : object.rectangle()->elements())
      if (element && element->isShown()) ((*element).*part)(painter_);
  }

  void drawChildren(const SceneObject& object) {
    const std::vector<Ref<Element>>& elements = object.rectangle()->elements();
    const auto scope = painter_.scope();
    // One clipping element is enough. The clip holds for the children alone, so `drawOver` can
    // still paint outside the inner area, and for a rotated object it is the bounding box.
    if (std::any_of(elements.begin(), elements.end(), [](const auto& e) { return e && e->clips(); }))
      painter_.clip(boundsOf(object, object.rectangle()->inner()));
    for (const auto& child : object.children()) draw(*child);
  }

  Painter& painter_;
  const LayerMask layers_;
};

void drawCanvases(Painter& painter, const Camera* camera) {
  const auto scope = painter.scope();
  // Moves the origin to the middle of the canvas: for one of 800 by 600, by (400, 300).
  painter.place(Placement::at(canvasSize() / 2.f));
  for (const Ref<Canvas>& canvas : canvasesInOrder())
    if (canvas->camera().get() == camera)
      ElementPainter(painter, camera ? camera->mask : everyLayer).draw(canvas->object());
}

}  // namespace

Rect boundsOf(const SceneObject& object, Rect area) {
  const Placement placement = placementOf(object);
  // All four corners count, as rotation can make any of them the outermost: an area of 10 by 4
  // turned by 90 degrees gives 4 by 10.
  const Vec2 a = placement.apply({area.x, area.y}), b = placement.apply({area.right(), area.top()});
  const Vec2 c = placement.apply({area.x, area.top()}), d = placement.apply({area.right(), area.y});
  const Vec2 low = glm::min(glm::min(a, b), glm::min(c, d)), high = glm::max(glm::max(a, b), glm::max(c, d));
  return {low.x, low.y, high.x - low.x, high.y - low.y};
}

void drawOverlays(Painter& painter) { drawCanvases(painter, nullptr); }

void drawPicture(Painter& painter) {
  Bitmap& picture = painter.picture();
  std::vector<Ref<Camera>> ofWorld, ofInterface;
  const std::vector<Ref<Canvas>> canvases = canvasesInOrder();
  for (const Ref<Camera>& camera : Camera::inOrder()) {
    const auto shows = [&](const auto& canvas) { return canvas->camera() == camera; };
    (std::ranges::any_of(canvases, shows) ? ofInterface : ofWorld).push_back(camera);
  }
  // Clear the picture, unless the background of the first camera covers it.
  const std::vector<Ref<Camera>>& lowest = ofWorld.empty() ? ofInterface : ofWorld;
  // World cameras are painted first, so the lowest one is theirs if there is any. With no
  // background to cover it, the bitmap's earlier content would show through.
  if (lowest.empty() || lowest.front()->background == Background::Kind::none)
    std::ranges::fill(picture.edit(), toPixel(darkness));
  for (const Ref<Camera>& camera : ofWorld) camera->paint(picture);
  // Applied before any canvas is drawn, so the effects leave the interface unchanged.
  ScreenEffect::applyAll(picture);
  for (const Ref<Camera>& camera : ofInterface) {
    camera->paint(picture, Camera::Part::Background);
    drawCanvases(painter, camera.get());
    camera->paint(picture, Camera::Part::Things);
  }
  drawOverlays(painter);
}

}  // namespace engine
