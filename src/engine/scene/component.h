// The base of everything that gives an object behaviour. A class starts with COMPONENT(Name, Base), lists its fields
// and operations, and overrides the handlers that it needs.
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
  // Active in the tree and switched on.
  bool activeAndEnabled() const { return live_; }

  // Inside add, active or not, before any field is wired: for what the object itself must know.
  virtual void onAdded() {}
  // Once, inside the call that first makes the object active in the tree; fields are wired by then.
  virtual void onCreated() {}
  // Each time it becomes active and enabled, and ceases to be, inside the call that changes it.
  virtual void onEnabled() {}
  virtual void onDisabled() {}
  // Once, before its first frame.
  virtual void onStarted() {}
  virtual void onFrame() {}
  virtual void onPhysicsStep() {}
  // Once, after onDisabled.
  virtual void onDestroyed() {}

  // On each physics step for each thing that one of the object's colliders touches.
  virtual void onContact(const Contact&) {}

  // The pointer over an interface element. Each kind goes to the nearest object, upwards, that handles it; a drag and
  // the release go to the one that took the press.
  virtual void onPointerDown(const PointerEvent&) {}
  virtual void onPointerUp(const PointerEvent&) {}
  virtual void onPointerClick(const PointerEvent&) {}
  virtual void onPointerEnter(const PointerEvent&) {}
  virtual void onPointerExit(const PointerEvent&) {}
  virtual void onDragBegin(const PointerEvent&) {}
  virtual void onDrag(const PointerEvent&) {}
  virtual void onDragEnd(const PointerEvent&) {}
  virtual void onScroll(const PointerEvent&) {}

  // Runs at once up to the first wait. On an object that isn't active nothing starts and the handle is none.
  SequenceHandle start(Sequence sequence);
  // A lambda that is a sequence is kept as long as it runs, with what it captures. Of `this` it captures a bare
  // pointer: on another component, which may outlive this one, start a member function instead.
  template <class Make>
    requires std::is_invocable_r_v<Sequence, Make>
  SequenceHandle start(Make make) {
    return start(kept(std::move(make)));
  }
  void stopAll();

  // Delayed calls go on while the object is hidden; they are dropped when it is destroyed.
  template <class Base>
  CallToken after(float seconds, void (Base::*operation)()) {
    return schedule::call(*this, OperationKey(operation), seconds, bound(operation));
  }
  CallToken after(float seconds, std::function<void()> call) {
    return schedule::call(*this, {}, seconds, std::move(call));
  }
  // The first call comes with the next frame when `first` is 0. Catches up when a frame is longer than the interval.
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

  // For whoever calls back later, a reply or a box: the call is left out when this is gone by then, so it may hold
  // `this`.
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
  // Once, in onCreated: hears the event whenever this is active and enabled. There is nothing to take back.
  template <class Base, class... Args>
  void listen(Event<Args...>& event, void (Base::*operation)(Args...)) {
    event.add(Ref<Object>(this), [this, operation](Args... arguments) {
      if (activeAndEnabled()) (static_cast<Base*>(this)->*operation)(arguments...);
    });
  }

  // Calls the operation of that name, as a control or a clip's event does. False when there is none.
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
  int sequences_ = 0;  // how many it runs
};

}  // namespace engine
