// Base class of components, which give an object its behaviour. A class starts with COMPONENT(Name, Base), lists its
// fields and operations, and overrides the handlers that it needs.
#pragma once

#include <functional>

#include "engine/scene/class_info.h"
#include "engine/scene/schedule.h"

namespace engine {

class SceneObject;
struct Contact;       // engine/physics
struct PointerEvent;  // engine/ui

class Component : public Object {
 public:
  using Super = Component;
  static const ClassInfo& classInfo();
  const ClassInfo& info() const { return *info_; }
  virtual void* self() { return this; }

  SceneObject& object() const { return *object_; }

  bool isEnabled() const { return enabled_; }
  void setEnabled(bool on);
  // Whether the object is active in the tree and this component is enabled.
  bool activeAndEnabled() const { return live_; }

  // Called when the component is added to its object, even if inactive, and before its fields are set. Only for what
  // the object itself needs, such as its rectangle.
  virtual void onAdded() {}
  // Called once, when the object first becomes active in the tree; the fields are set by then.
  virtual void onCreated() {}
  // Called each time the component becomes active and enabled, or stops being so, within the call that changes it.
  virtual void onEnabled() {}
  virtual void onDisabled() {}
  // Called once, before its first frame.
  virtual void onStarted() {}
  virtual void onFrame() {}
  // Called before each drawing, when cameras and animations have moved. The first call can come before onStarted.
  virtual void onFrameEnd() {}
  virtual void onPhysicsStep() {}
  // Called once, after onDisabled, if onCreated was called.
  virtual void onDestroyed() {}

  // Called at each physics step for each collider that touches one of the object's colliders.
  virtual void onContact(const Contact&) {}

  // Pointer events of interface elements. Each goes to the nearest object, upwards from the element under the pointer,
  // that handles its kind; enter and exit go to all such objects. Drags and releases start from the element that was
  // pressed.
  virtual void onPointerDown(const PointerEvent&) {}
  virtual void onPointerUp(const PointerEvent&) {}
  virtual void onPointerClick(const PointerEvent&) {}
  virtual void onPointerEnter(const PointerEvent&) {}
  virtual void onPointerExit(const PointerEvent&) {}
  virtual void onDragBegin(const PointerEvent&) {}
  virtual void onDrag(const PointerEvent&) {}
  virtual void onDragEnd(const PointerEvent&) {}
  virtual void onScroll(const PointerEvent&) {}

  // Starts a sequence, which runs at once up to its first wait. If the object isn't active, nothing starts and the
  // handle is empty.
  SequenceHandle start(Sequence sequence);
  // Starts a lambda that is a sequence, and keeps it with its captures until it ends. A captured `this` is a raw
  // pointer: to start a sequence on another component, which may outlive this one, use a member function.
  template <class Make>
    requires std::is_invocable_r_v<Sequence, Make>
  SequenceHandle start(Make make) {
    return start(kept(std::move(make)));
  }
  void stopAll();

  // Calls `operation` after some seconds of game time. Delayed calls continue while the object is hidden, and are
  // dropped when it is destroyed.
  template <class Base>
  CallToken after(float seconds, void (Base::*operation)()) {
    return schedule::call(*this, OperationKey(operation), seconds, bound(operation));
  }
  CallToken after(float seconds, std::function<void()> call) {
    return schedule::call(*this, {}, seconds, std::move(call));
  }
  // Calls `operation` repeatedly: first after `first` seconds (0: at the next frame), then every `interval` seconds,
  // several times in a frame that is longer than the interval.
  template <class Base>
  CallToken every(float first, float interval, void (Base::*operation)()) {
    return schedule::repeat(*this, OperationKey(operation), first, interval, bound(operation));
  }
  CallToken every(float first, float interval, std::function<void()> call) {
    return schedule::repeat(*this, {}, first, interval, std::move(call));
  }
  template <class Base>
  bool isPending(void (Base::*operation)()) const {
    return schedule::isPending(*this, OperationKey(operation));
  }
  template <class Base>
  void cancel(void (Base::*operation)()) {
    schedule::cancel(*this, OperationKey(operation));
  }
  void cancel(CallToken token) { schedule::cancel(token); }
  void cancelAll() { schedule::cancelAll(*this); }

  // Wraps a callback that comes later, as for a reply or a popup: it does nothing if this component is destroyed by
  // then, so it may capture `this`.
  template <class Call>
  auto whileAlive(Call later) {
    return [me = Ref<Component>(this), later = std::move(later)](auto&&... arguments) {
      if (me) later(arguments...);
    };
  }
  template <class Base, class... Args>
  auto whileAlive(void (Base::*operation)(Args...)) {
    return whileAlive([this, operation](Args... arguments) { (static_cast<Base*>(this)->*operation)(arguments...); });
  }
  // Calls `operation` for each event while this component is active and enabled. To be used once, in onCreated; the
  // listener is removed by itself.
  template <class Base, class... Args>
  void listen(Event<Args...>& event, void (Base::*operation)(Args...)) {
    event.add(Ref<Object>(this), [this, operation](Args... arguments) {
      if (activeAndEnabled()) (static_cast<Base*>(this)->*operation)(arguments...);
    });
  }

  // Calls the operation of that name, as a control or a clip's event does. Returns false if there is none.
  bool call(std::string_view operation, const Argument& argument = {});

 private:
  friend class SceneObject;
  friend struct Lifecycle;
  friend struct detail::SequenceRun;

  template <class Base>
  std::function<void()> bound(void (Base::*operation)()) {
    return [this, operation] { (static_cast<Base*>(this)->*operation)(); };
  }
  template <class Make>
  static Sequence kept(Make make) {
    co_await make();
  }

  const ClassInfo* info_ = nullptr;
  SceneObject* object_ = nullptr;
  bool enabled_ = true;
  bool created_ = false;
  bool live_ = false;
  bool started_ = false;
  bool dying_ = false;
  int sequences_ = 0;  // number of running sequences
};

}  // namespace engine
