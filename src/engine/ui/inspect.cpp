#include "engine/ui/inspect.h"

#include "engine/ui/canvas.h"
#include "engine/ui/control.h"
#include "engine/ui/painting.h"
#include "engine/ui/panel.h"
#include "engine/ui/scroll_view.h"
#include "engine/ui/text.h"

namespace engine {

namespace {

constexpr float tolerance = 2;

bool overlap(Rect a, Rect b) {
  const Rect both = intersection(a, b);
  return both.width > tolerance && both.height > tolerance;
}

Rect wholePicture() {
  const Vec2 size = canvasSize();
  return {-size.x / 2, -size.y / 2, size.x, size.y};
}

// What lets an element be seen: the picture, or a part that clips it.
struct Window {
  Rect area = wholePicture();
  std::string name = "the picture";
  bool endsAcross = true, endsUp = true;  // else what it cuts off that way comes into sight by scrolling
};

Window within(const Window& outer, const Element& clipper) {
  const auto* const view = dynamic_cast<const ScrollView*>(&clipper);
  return {intersection(outer.area, boundsOf(clipper.object(), clipper.rectangle().inner())), clipper.object().path(),
          outer.endsAcross && view && !view->allows(0), outer.endsUp && view && !view->allows(1)};
}

// Whether the control stands on a panel of its own that hides the other one at that place.
bool hasPanelOver(const SceneObject& control, const SceneObject& other, Vec2 place) {
  for (Ref<SceneObject> panel = control.parent(); panel && !other.isWithin(*panel); panel = panel->parent())
    if (const Ref<Panel> ground = panel->get<Panel>(); ground && ground->isShown())
      if (boundsOf(*panel, ground->rectangle().area()).contains(place)) return true;
  return false;
}

class Inspector {
 public:
  void look(const SceneObject& object, const Window& window) {
    if (!object.activeInTree() || !object.rectangle()) return;
    std::optional<Window> inner;
    for (const Ref<Element>& element : object.rectangle()->elements()) {
      if (element && element->clips()) inner = within(window, *element);
      if (const Ref<Graphic> graphic = as<Graphic>(element); graphic && graphic->isShown()) check(*graphic, window);
    }
    for (const auto& child : object.children()) look(*child, inner ? *inner : window);
  }
  void endCanvas() { controls_.clear(); }
  const std::vector<std::string>& faults() const { return faults_; }

 private:
  void check(const Graphic& graphic, const Window& window) {
    const Rect bounds = boundsOf(graphic.object(), graphic.rectangle().area());
    const std::string path = graphic.object().path();
    const auto* const text = dynamic_cast<const Text*>(&graphic);
    if (text && !text->missingKey().empty() && window.area.contains(bounds.center()))
      faults_.push_back(path + " is empty: there is no text " + text->missingKey());
    if (!overlap(bounds, window.area)) return;
    const bool isControl = dynamic_cast<const Control*>(&graphic);
    const Rect inside = intersection(bounds, window.area);
    if (isControl && inside == wholePicture()) return;  // a sheet behind a box, for touches beside it
    const bool sticksOut = (window.endsAcross && bounds.width > inside.width + tolerance) ||
                           (window.endsUp && bounds.height > inside.height + tolerance);
    if ((text || isControl) && sticksOut) faults_.push_back(path + " sticks out of " + window.name);
    if (text && text->isCut()) faults_.push_back(path + " is too small for its text");
    if (isControl) checkControl(graphic.object(), inside, path);
  }

  // Within one another they are meant to be, and what covers a whole other is a sheet that takes its presses.
  void checkControl(const SceneObject& object, Rect bounds, const std::string& path) {
    for (const auto& [other, area] : controls_) {
      const Rect both = intersection(bounds, area);
      const bool covers = both.width > area.width - tolerance && both.height > area.height - tolerance;
      if (!covers && overlap(bounds, area) && !object.isWithin(*other) && !hasPanelOver(object, *other, both.center()))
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
    inspector.look(canvas->object(), {});
    inspector.endCanvas();
  }
  return inspector.faults();
}

}  // namespace engine
