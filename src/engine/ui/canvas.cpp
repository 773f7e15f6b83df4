#include "engine/ui/canvas.h"

#include <algorithm>

#include "engine/scene/world.h"

namespace engine {

namespace {

Vec2 currentSize{1280, 720};

bool drawsItself(const Rectangle& rectangle) {
  return std::any_of(rectangle.elements().begin(), rectangle.elements().end(),
                     [](const Ref<Element>& e) { return e && !as<Layout>(e); });
}

}  // namespace

Vec2 canvasSize() { return currentSize; }

void setCanvasSize(Vec2 size) {
  if (currentSize == size) return;
  currentSize = size;
  for (const Ref<Canvas>& canvas : findAll<Canvas>(SceneObject::Search::All)) canvas->rectangle().placeChanged();
}

void Canvas::arrange(const Children& children, Rect area) const {
  for (const Rectangle* const child : children) {
    Vec2 size(area.width, area.height);
    if (drawsItself(*child)) {
      size.x = std::min(size.x, child->wantedWidth());
      size.y = std::min(size.y, child->wantedHeight(size.x));
    }
    child->put((Vec2(area.width, area.height) - size) / 2.f, size);
  }
}

}  // namespace engine
