#include "engine/ui/inspect.h"

#include "engine/ui/canvas.h"
#include "engine/ui/control.h"
#include "engine/ui/text.h"

namespace engine {

namespace {

constexpr float tolerance = 2;

Rect boundsOf(const Rectangle& rectangle) {
  const std::array<Vec3, 4> corners = rectangle.corners();
  Vec2 low(corners[0]), high(corners[0]);
  for (const Vec3& corner : corners) {
    low = glm::min(low, Vec2(corner));
    high = glm::max(high, Vec2(corner));
  }
  return {low.x, low.y, high.x - low.x, high.y - low.y};
}

bool overlap(Rect a, Rect b) {
  const Rect both = intersection(a, b);
  return both.width > tolerance && both.height > tolerance;
}

class Inspector {
 public:
  void look(const SceneObject& object) {
    if (!object.activeInTree() || !object.rectangle()) return;
    bool clips = false;
    for (const Ref<Element>& element : object.rectangle()->elements()) {
      if (!element) continue;
      clips |= element->clips();
      if (const Ref<Graphic> graphic = as<Graphic>(element); graphic && graphic->isShown()) check(*graphic);
    }
    if (clips) return;
    for (const auto& child : object.children()) look(*child);
  }
  void endCanvas() { controls_.clear(); }
  const std::vector<std::string>& faults() const { return faults_; }

 private:
  void check(const Graphic& graphic) {
    const Rect bounds = boundsOf(graphic.rectangle());
    const std::string path = graphic.object().path();
    const Vec2 size = canvasSize();
    const Rect picture{-size.x / 2, -size.y / 2, size.x, size.y};
    if (!overlap(bounds, picture)) return;
    const bool holdsText = dynamic_cast<const Text*>(&graphic), isControl = dynamic_cast<const Control*>(&graphic);
    const Rect inside = intersection(bounds, picture);
    if (isControl && inside == picture) return;  // a sheet behind a box, for touches beside it
    if ((holdsText || isControl) &&
        (bounds.width > inside.width + tolerance || bounds.height > inside.height + tolerance))
      faults_.push_back(path + " sticks out of the picture");
    if (holdsText && static_cast<const Text&>(graphic).isCut()) faults_.push_back(path + " is too small for its text");
    if (isControl) checkControl(graphic.object(), bounds, path);
  }

  // Within one another they are meant to be, and what covers a whole other is a sheet that takes its presses.
  void checkControl(const SceneObject& object, Rect bounds, const std::string& path) {
    for (const auto& [other, area] : controls_) {
      const bool covers = intersection(bounds, area) == area;
      if (!covers && overlap(bounds, area) && !object.isWithin(*other))
        faults_.push_back(path + " lies upon " + other->path());
    }
    controls_.emplace_back(&object, bounds);
  }

  std::vector<std::string> faults_;
  std::vector<std::pair<const SceneObject*, Rect>> controls_;
};

}  // namespace

std::vector<std::string> faultsInSight() {
  Inspector inspector;
  for (const Ref<Canvas>& canvas : canvasesInOrder()) {
    inspector.look(canvas->object());
    inspector.endCanvas();
  }
  return inspector.faults();
}

}  // namespace engine
