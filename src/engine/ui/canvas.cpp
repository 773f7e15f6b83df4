#include "engine/ui/canvas.h"

#include <algorithm>

#include "engine/draw/painter.h"
#include "engine/ui/graphic.h"

namespace engine {

REGISTER(Canvas)
REGISTER(CanvasGroup)

namespace {

Vec2 pixelSize{1280, 720};
std::vector<Ref<Canvas>> shown;

bool drawsItself(const Rectangle& rectangle) {
  return std::any_of(rectangle.elements().begin(), rectangle.elements().end(),
                     [](const Ref<Element>& e) { return as<Graphic>(e) != nullptr; });
}

void sort() {
  std::stable_sort(shown.begin(), shown.end(), [](const Ref<Canvas>& a, const Ref<Canvas>& b) {
    return std::pair(a->isOverlay(), a->order()) < std::pair(b->isOverlay(), b->order());
  });
}

}  // namespace

void fitCanvases(Vec2 pixels) {
  if (pixelSize == pixels) return;
  pixelSize = pixels;
  for (const Ref<Canvas>& canvas : shown) canvas->rectangle().placeChanged();
}

Vec2 canvasSize() { return pixelSize * (unitsHigh / pixelSize.y); }
Vec2 canvasPoint(Vec2 pixel) { return pixel * (unitsHigh / pixelSize.y) - canvasSize() / 2.f; }
Vec2 canvasPixel(Vec2 point) { return (point + canvasSize() / 2.f) * (pixelSize.y / unitsHigh); }

void Canvas::setOrder(int order) {
  order_ = order;
  sort();
}

void Canvas::onEnabled() {
  if (rectangle().above()) return;
  shown.push_back(this);
  sort();
}

void Canvas::onDisabled() { std::erase(shown, Ref<Canvas>(this)); }

const std::vector<Ref<Canvas>>& canvasesInOrder() { return shown; }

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

void CanvasGroup::prepare(Painter& painter) const { painter.fade(alpha); }

}  // namespace engine
