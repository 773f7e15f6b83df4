#include "engine/ui/pointer.h"

#include <algorithm>

#include "engine/base/log.h"
#include "engine/device/input.h"
#include "engine/scene/clock.h"
#include "engine/ui/canvas.h"
#include "engine/ui/clicks.h"
#include "engine/ui/control.h"
#include "engine/ui/painting.h"

namespace engine {

namespace {

// Distance in interface units that the pointer must move before a press becomes a drag.
constexpr float dragDistance = 10;

// Minimum size of a touch target in interface units. Smaller controls also react to touches beside them, unless
// something else there reacts.
constexpr float leastTouch = 56;

Ref<Control> selected, underPointer;
bool isClickCancelled = false;  // for the current press

const SceneObject* elementWithin(const SceneObject& object, Vec2 position) {
  const Rectangle* const rectangle = object.rectangle();
  if (!object.activeInTree() || !rectangle) return nullptr;
  const Vec2 point(object.toLocal(Vec3(position, object.position().z)));
  bool open = true;  // whether children can be hit
  for (const Ref<Element>& element : rectangle->elements()) {
    if (element && !element->letsPointerIn()) return nullptr;
    if (element && element->clips()) open = rectangle->inner().contains(point);
  }
  for (auto child = object.children().rbegin(); open && child != object.children().rend(); ++child)
    if (const SceneObject* const found = elementWithin(**child, position)) return found;
  if (!rectangle->area().contains(point) || object.scale().x == 0 || object.scale().y == 0) return nullptr;
  const bool hit = std::any_of(rectangle->elements().begin(), rectangle->elements().end(),
                               [point](const Ref<Element>& element) { return element && element->isHit(point); });
  return hit ? &object : nullptr;
}

bool handles(const SceneObject& object, bool Handlers::* kind) {
  return std::any_of(object.components().begin(), object.components().end(),
                     [kind](const auto& c) { return c->activeAndEnabled() && c->info().handlers.*kind; });
}

Ref<SceneObject> nearest(Ref<SceneObject> object, bool Handlers::* kind) {
  while (object && !handles(*object, kind)) object = object->parent();
  return object;
}

struct Beside {
  Ref<SceneObject> object;
  float distance = leastTouch;
};

void findBeside(const SceneObject& object, Vec2 position, Beside& found) {
  const Rectangle* const rectangle = object.rectangle();
  if (!object.activeInTree() || !rectangle) return;
  for (const auto& child : object.children()) findBeside(*child, position, found);
  const Ref<Control> control = object.get<Control>();
  if (!control || !control->isUsable()) return;
  const Rect face = boundsOf(object, rectangle->area());
  const Vec2 beyond = glm::abs(position - face.center()) - Vec2(face.width, face.height) / 2.f;
  const Vec2 reach = (leastTouch - Vec2(face.width, face.height)) / 2.f;
  const float away = length(glm::max(beyond, Vec2(0)));
  if (beyond.x > std::max(reach.x, 0.f) || beyond.y > std::max(reach.y, 0.f) || away >= found.distance) return;
  const Vec2 edge = glm::clamp(position, Vec2(face.x, face.y) + 1.f, Vec2(face.right(), face.top()) - 1.f);
  if (const Ref<SceneObject> there = elementAt(edge); there && there->isWithin(object))
    found = {const_cast<SceneObject*>(&object), away};
}

// Returns the element to which a touch at this position goes: the one there, or, if that doesn't react to presses, a
// small control nearby.
Ref<SceneObject> touchedAt(Vec2 position) {
  const Ref<SceneObject> met = elementAt(position);
  if (nearest(met, &Handlers::click) || nearest(met, &Handlers::press)) return met;
  Beside beside;
  for (const Ref<Canvas>& canvas : canvasesInOrder()) findBeside(canvas->object(), position, beside);
  return beside.object ? beside.object : met;
}

}  // namespace

Ref<SceneObject> elementAt(Vec2 position) {
  const std::vector<Ref<Canvas>> canvases = canvasesInOrder();
  for (auto canvas = canvases.rbegin(); canvas != canvases.rend(); ++canvas)
    if (const SceneObject* const found = elementWithin((*canvas)->object(), position))
      return const_cast<SceneObject*>(found);
  return {};
}

Ref<Control> selectedControl() { return selected; }

void selectControl(const Ref<Control>& control) {
  if (selected == control) return;
  const Ref<Control> before = std::exchange(selected, control);
  if (before) before->onDeselected();
  if (selected) selected->onSelected();
}

Pointer& pointer() {
  static Pointer only;
  return only;
}

void Pointer::follow(const Input& input) {
  // Skips a pointer that neither moves nor is held down, which saves time in fast runs without a window.
  if (const Vec2 now = canvasPoint(input.pointer()); now != position_ || held_) moveTo(now);
  if (input.pointerWentDown()) {
    press();
    lastPress_ = gameClock().frame;
  }
  if (input.pointerWentUp()) release();
  if (input.wheel() != 0) turnWheel(input.wheel());
}

PointerEvent Pointer::event() const {
  PointerEvent event;
  event.pixel = canvasPixel(position_);
  event.position = position_;
  event.dragging = dragging_;
  event.over = over_;
  return event;
}

void Pointer::send(const Ref<SceneObject>& receiver, Kind kind, Handler handler, PointerEvent event) const {
  if (!receiver) return;
  event.receiver = receiver;
  std::vector<Ref<Component>> components;
  for (const auto& component : receiver->components())
    if (component->info().handlers.*kind) components.push_back(component.get());
  for (const Ref<Component>& component : components) {
    if (!component || !component->activeAndEnabled()) continue;
    const std::string& name = component->info().name;
    guarded(name + " (pointer)", [&] { ((*component).*handler)(event); });
  }
}

void Pointer::moveTo(Vec2 position) {
  const Vec2 before = std::exchange(position_, position);
  hover();
  if (!held_ || !dragger_) return;
  if (!dragging_) {
    if (distance(position_, pressedAt_) < dragDistance) return;
    dragging_ = true;
    draggedTo_ = pressedAt_;
    // Cancels the press for other objects, so that dragging a list by one of its buttons doesn't click the button.
    if (presser_ != dragger_) send(std::exchange(presser_, {}), &Handlers::press, &Component::onPointerUp, event());
    if (clicker_ != dragger_) clicker_ = {};
    send(dragger_, &Handlers::drag, &Component::onDragBegin, event());
  }
  if (position_ == before && draggedTo_ == position_) return;
  PointerEvent drag = event();
  drag.move = position_ - std::exchange(draggedTo_, position_);
  send(dragger_, &Handlers::drag, &Component::onDrag, drag);
}

// Notifies the objects that the pointer has left, then those that it has entered.
void Pointer::hover() {
  over_ = touchedAt(position_);
  underPointer = over_ ? over_->getInParents<Control>() : Ref<Control>();
  std::vector<Ref<SceneObject>> now;
  for (Ref<SceneObject> o = nearest(over_, &Handlers::hover); o; o = nearest(o->parent(), &Handlers::hover))
    now.push_back(o);
  if (now == hovered_) return;
  const std::vector<Ref<SceneObject>> before = std::exchange(hovered_, now);
  const auto isIn = [](const std::vector<Ref<SceneObject>>& list, const Ref<SceneObject>& object) {
    return std::find(list.begin(), list.end(), object) != list.end();
  };
  for (const Ref<SceneObject>& object : before)
    if (object && !isIn(now, object)) send(object, &Handlers::hover, &Component::onPointerExit, event());
  for (const Ref<SceneObject>& object : now)
    if (!isIn(before, object)) send(object, &Handlers::hover, &Component::onPointerEnter, event());
}

void Pointer::press() {
  if (held_) release();
  hover();
  held_ = true;
  lastPress_ = gameClock().frame + 1;
  dragging_ = false;
  pressedAt_ = position_;
  presser_ = nearest(over_, &Handlers::press);
  clicker_ = nearest(over_, &Handlers::click);
  isClickCancelled = false;
  dragger_ = nearest(over_, &Handlers::drag);
  const Ref<Control> control = over_ ? over_->getInParents<Control>() : Ref<Control>();
  selectControl(control && control->isUsable() ? control : Ref<Control>());
  send(presser_, &Handlers::press, &Component::onPointerDown, event());
}

void Pointer::release() {
  if (!std::exchange(held_, false)) return;
  hover();
  send(std::exchange(presser_, {}), &Handlers::press, &Component::onPointerUp, event());
  const Ref<SceneObject> clicked = std::exchange(clicker_, {});
  if (clicked && !isClickCancelled && nearest(over_, &Handlers::click) == clicked) {
    const Ref<Control> control = clicked->get<Control>();
    const bool isUsed = control && control->isUsable();
    send(clicked, &Handlers::click, &Component::onPointerClick, event());
    if (isUsed) onControlClicked()();
  }
  const Ref<SceneObject> dragged = std::exchange(dragger_, {});
  if (std::exchange(dragging_, false)) send(dragged, &Handlers::drag, &Component::onDragEnd, event());
}

Ref<Control> controlUnderPointer() { return underPointer; }

void cancelClick() { isClickCancelled = true; }

Event<>& onControlClicked() {
  static Event<> clicked;
  return clicked;
}

void Pointer::turnWheel(float notches) {
  hover();
  PointerEvent wheel = event();
  wheel.wheel = notches;
  send(nearest(over_, &Handlers::scroll), &Handlers::scroll, &Component::onScroll, wheel);
}

}  // namespace engine
