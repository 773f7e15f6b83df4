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
bool fits(Rect inner, Rect outer) {
  const Rect both = intersection(inner, outer);
  return both.width >= inner.width - tolerance && both.height >= inner.height - tolerance;
}
bool isBeside(Rect a, Rect b) { return a.x >= b.right() || b.x >= a.right() || a.y >= b.top() || b.y >= a.top(); }

Rect boundsOf(const SceneObject& object) { return engine::boundsOf(object, object.rectangle()->area()); }

Rect wholePicture() {
  const Vec2 size = canvasSize();
  return {-size.x / 2, -size.y / 2, size.x, size.y};
}

// The area in which an element is visible: the picture, or a parent that clips it.
struct Window {
  Rect area = wholePicture();
  std::string name = "the picture";
  bool endsAcross = true, endsUp = true;  // false if the player can scroll in that direction
};

// Whether the element draws a panel, or a control's face.
bool drawsPanel(const Graphic& graphic) {
  return graphic.isBackground() && graphic.box() && graphic.color().a * graphic.alpha() > 0;
}

// Whether the element is a control or a text, which must not extend beyond a panel. Texts with an anchor and their own
// panel are badges, which may.
bool belongsOnPanel(const Graphic& graphic) {
  if (const auto* const text = dynamic_cast<const Text*>(&graphic))
    return !text->text().empty() && !(graphic.object().get<Panel>() && graphic.rectangle().anchor());
  return dynamic_cast<const Control*>(&graphic) && graphic.isHit({});
}

// Whether the object extends beyond the panel. False for a frame, that is, an object that covers the whole panel.
bool hangsOut(const SceneObject& object, const SceneObject& panel) {
  const Rect bounds = boundsOf(object), area = boundsOf(panel);
  return !fits(bounds, area) && !fits(area, bounds);
}

Window within(const Window& outer, const Element& clipper) {
  const auto* const view = dynamic_cast<const ScrollView*>(&clipper);
  return {intersection(outer.area, boundsOf(clipper.object(), clipper.rectangle().inner())), clipper.object().path(),
          outer.endsAcross && view && !view->allows(0), outer.endsUp && view && !view->allows(1)};
}

// Whether the control is on a panel of its own that covers the other control at that place.
bool hasPanelOver(const SceneObject& control, const SceneObject& other, Vec2 place) {
  for (Ref<SceneObject> panel = control.parent(); panel && !other.isWithin(*panel); panel = panel->parent())
    if (const Ref<Panel> ground = panel->get<Panel>(); ground && ground->isShown())
      if (boundsOf(*panel, ground->rectangle().area()).contains(place)) return true;
  return false;
}

class Inspector {
 public:
  // Checks an object and everything below it. `panel` is the nearest panel that contains the object; nullptr if
  // there is none, or if an element between the two clips its children.
  void look(const SceneObject& object, const Window& window, const SceneObject* panel = nullptr) {
    if (!object.activeInTree() || !object.rectangle()) return;
    // An object that its anchor places beside the panel is there on purpose.
    if (panel && object.rectangle()->anchor() && isBeside(boundsOf(object), boundsOf(*panel))) panel = nullptr;
    std::optional<Window> inner;
    const SceneObject* ground = panel;
    bool belongs = false;
    for (const Ref<Element>& element : object.rectangle()->elements()) {
      if (element && element->clips()) inner = within(window, *element);
      const Ref<Graphic> graphic = as<Graphic>(element);
      if (!graphic || !graphic->isShown()) continue;
      check(*graphic, window);
      belongs |= belongsOnPanel(*graphic);
      if (drawsPanel(*graphic)) ground = &object;
    }
    if (panel && belongs && overlap(boundsOf(object), window.area) && hangsOut(object, *panel)) {
      faults_.push_back(object.path() + " hangs out of " + panel->path());
      if (ground == panel) ground = nullptr;  // its children aren't reported again
    }
    for (const auto& child : object.children()) look(*child, inner ? *inner : window, inner ? nullptr : ground);
  }
  void endCanvas() { controls_.clear(); }
  const std::vector<std::string>& faults() const { return faults_; }

 private:
  void check(const Graphic& graphic, const Window& window) {
    const Rect bounds = boundsOf(graphic.object());
    const std::string path = graphic.object().path();
    const auto* const text = dynamic_cast<const Text*>(&graphic);
    if (text && !text->missingKey().empty() && window.area.contains(bounds.center()))
      faults_.push_back(path + " is empty: there is no text " + text->missingKey());
    if (!overlap(bounds, window.area)) return;
    const bool isControl = dynamic_cast<const Control*>(&graphic);
    const Rect inside = intersection(bounds, window.area);
    if (isControl && inside == wholePicture()) return;  // a transparent button behind a popup, for presses beside it
    const bool sticksOut = (window.endsAcross && bounds.width > inside.width + tolerance) ||
                           (window.endsUp && bounds.height > inside.height + tolerance);
    if ((text || isControl) && sticksOut) faults_.push_back(path + " sticks out of " + window.name);
    if (text && text->isCut()) faults_.push_back(path + " is too small for its text");
    if (isControl) reportOverlaps(graphic.object(), inside, path);
  }

  // Reports controls that overlap. Nested ones are meant to, and one that covers another completely is meant to take
  // its presses.
  void reportOverlaps(const SceneObject& object, Rect bounds, const std::string& path) {
    for (const auto& [other, area] : controls_) {
      const Rect both = intersection(bounds, area);
      if (!fits(area, bounds) && overlap(bounds, area) && !object.isWithin(*other) &&
          !hasPanelOver(object, *other, both.center()))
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
