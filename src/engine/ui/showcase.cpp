#include "engine/ui/showcase.h"

#include "engine/draw/diorama_painter.h"
#include "engine/draw/painter.h"
#include "engine/view/renderer.h"

namespace engine {

REGISTER(Showcase)

namespace {

constexpr float depth = 100;  // visible depth in world units, half of it in front of the object

// Reused in every frame to save allocations.
Diorama diorama;
DioramaPainter dioramaPainter;

void collect(const SceneObject& object, const CameraView& view) {
  for (const auto& component : object.components())
    if (const auto* renderer = dynamic_cast<const Renderer*>(component.get()); renderer && renderer->activeAndEnabled())
      renderer->show(diorama, view);
  for (const auto& child : object.children())
    if (child->activeInTree() && !child->get<Showcase>()) collect(*child, view);
}

// Returns the pixels that the objects can cover, however they are rotated, so that only these are painted. Otherwise
// each card of a list would cost as much as a whole picture.
PixelRect reachOfThings(const CameraView& view) {
  Vec2 low(1e6f), high(-1e6f);
  const auto add = [&](Vec3 place, float radius) {
    const Vec3 seen = view.toScreen(place);
    const Vec2 pixel(seen.x, view.viewport.height - seen.y);
    const float reach = std::abs(radius) * view.pixelsPerUnit(0) + 1;
    low = glm::min(low, pixel - reach);
    high = glm::max(high, pixel + reach);
  };
  for (const Figure& figure : diorama.figures) {
    const Vec2 size = Vec2(figure.picture->aspect() / 2, 1) * figure.height * figure.stretch;
    add(figure.position, length(size) * std::max(figure.shadowSize, 1.f) + std::abs(figure.lift));
  }
  for (const Card& card : diorama.cards) add(card.position, length(card.size));
  for (const Shape& shape : diorama.shapes) add(shape.position, length(shape.scale));
  for (const Mark& mark : diorama.marks) add(mark.position, length(mark.size) / 2);
  for (const Ring& ring : diorama.rings) add(ring.center, ring.radius + ring.width);
  for (const Ribbon& ribbon : diorama.ribbons)
    for (const RibbonPoint& point : ribbon.points) add(point.position, point.width);
  return PixelRect::round(low, high);
}

// Returns the view for another part of the picture, at the same scale. `origin` is the pixel that shows the centre of
// `view`.
CameraView through(CameraView view, PixelRect box, Vec2 origin, int pictureHeight) {
  const float scale = view.pixelsPerUnit(0);
  const Vec2 aside = Vec2(box.left + box.right, box.top + box.bottom) / 2.f - origin;
  view.position += view.rotation * Vec3(aside.x, -aside.y, 0) / scale;
  view.viewport = {float(box.left), float(pictureHeight - box.bottom), float(box.width()), float(box.height())};
  view.orthographicSize = view.viewport.height / 2 / scale;
  return view;
}

}  // namespace

Ref<Showcase> Showcase::around(const SceneObject& object) {
  for (const SceneObject* o = &object; o; o = o->parent().get())
    if (const Ref<Showcase> showcase = o->rectangle() ? o->get<Showcase>() : nullptr) return showcase;
  return {};
}

Vec2 Showcase::originPoint() const {
  const Rect area = rectangle().area();
  return Vec2(area.x, area.y) + origin * Vec2(area.width, area.height);
}

Vec2 Showcase::shownAt(Vec3 world) const {
  return Vec2(object().toWorld(Vec3(originPoint(), 0))) + Vec2(inverse(sight()) * (world - object().position())) * zoom;
}

void Showcase::draw(Painter& painter) const {
  const auto scope = painter.scope();
  if (cut) painter.clip(rectangle().area());
  if (painter.clipped().empty() || zoom <= 0) return;
  Bitmap& picture = painter.picture();
  const Vec2 size(picture.width(), picture.height()), pixel = painter.pixelOf(originPoint());
  const CameraView centred{.position = object().position() - sight() * axis::forward * (depth / 2),
                           .rotation = sight(),
                           .orthographicSize = unitsHigh / 2 / zoom,
                           .farPlane = depth,
                           .viewport = {0, 0, size.x, size.y}};
  const CameraView whole = through(centred, {0, 0, picture.width(), picture.height()}, pixel, picture.height());
  diorama.clear();
  diorama.background.kind = Background::Kind::none;
  diorama.opacity = painter.opacity();
  collect(object(), whole);
  diorama.pages.clear();  // not shown, as a page can reach to the horizon
  const PixelRect box = reachOfThings(whole).within(painter.clipped());
  if (!box.empty()) dioramaPainter.paint(diorama, through(centred, box, pixel, picture.height()), picture);
}

}  // namespace engine
