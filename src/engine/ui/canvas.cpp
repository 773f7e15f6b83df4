#include "engine/ui/canvas.h"

#include <algorithm>

#include "engine/draw/painter.h"
#include "engine/ui/graphic.h"
#include "engine/view/camera.h"

namespace engine {

REGISTER(Canvas)
REGISTER(CanvasGroup)

namespace {

std::vector<Ref<Canvas>> shown;

float unitsPerPixel() { return unitsHigh / Camera::pictureSize().y; }

bool drawsItself(const Rectangle& rectangle) {
  return std::any_of(rectangle.elements().begin(), rectangle.elements().end(),
                     [](const Ref<Element>& e) { return as<Graphic>(e) != nullptr; });
}

}  // namespace

void fitCanvases(Vec2 pixels) {
  if (Camera::pictureSize() == pixels) return;
  Camera::setPictureSize(pixels);
  for (const Ref<Canvas>& canvas : shown) canvas->rectangle().placeChanged();
}

Vec2 canvasSize() { return Camera::pictureSize() * unitsPerPixel(); }
Vec2 canvasPoint(Vec2 pixel) {
  const Vec2 size = Camera::pictureSize();
  return (pixel - size / 2.f) * (unitsHigh / size.y);
}
Vec2 canvasPixel(Vec2 point) { return (point + canvasSize() / 2.f) / unitsPerPixel(); }

void Canvas::onEnabled() {
  rectangle().placeChanged();
  shown.push_back(this);
}

void Canvas::onDisabled() { std::erase(shown, Ref<Canvas>(this)); }

std::vector<Ref<Canvas>> canvasesInOrder() {
  std::vector<Ref<Canvas>> canvases;
  for (const Ref<Canvas>& canvas : shown)
    if (!canvas->rectangle().above() && (!canvas->camera() || canvas->camera()->activeAndEnabled()))
      canvases.push_back(canvas);
  const auto place = [](const Ref<Canvas>& canvas) {
    const Ref<Camera> camera = canvas->camera();
    return std::tuple(!camera, camera ? camera->depth : 0, canvas->order());
  };
  std::stable_sort(canvases.begin(), canvases.end(),
                   [&place](const Ref<Canvas>& a, const Ref<Canvas>& b) { return place(a) < place(b); });
  return canvases;
}

Vec2 Canvas::sizeFor(const Rectangle& child, Vec2 room) const {
  const Vec2 wanted = Layout::sizeFor(child, room);
  const Vec2 most = drawsItself(child) ? glm::min(wanted, room) : room;
  return {child.isFixed(0) ? wanted.x : most.x, child.isFixed(1) ? wanted.y : most.y};
}

void Canvas::arrange(const Children& children, Rect area) const {
  const Vec2 room(area.width, area.height);
  for (const Rectangle* const child : children) {
    const Vec2 size = sizeFor(*child, room);
    child->put((room - size) / 2.f, size);
  }
}

void Canvas::prepare(Painter& painter) const {
  if (!isEnabled()) painter.fade(0);
}

void CanvasGroup::prepare(Painter& painter) const { painter.fade(alpha); }

}  // namespace engine
