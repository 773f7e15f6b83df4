#include "engine/scene/lifecycle.h"

#include <algorithm>

#include "engine/base/log.h"
#include "engine/scene/active_list.h"
#include "engine/ui/rectangle.h"

namespace engine {

namespace {

ActiveList<Component> withFrames, withFrameEnds, withSteps;
std::vector<Ref<Component>> toStart;
std::vector<std::unique_ptr<SceneObject>> destroyedObjects;
std::vector<std::unique_ptr<Component>> destroyedComponents;
int destructions = 0;  // running calls of `destroy`, which can be nested

void guarded(Component& component, const char* name, void (Component::*handler)()) {
  try {
    (component.*handler)();
  } catch (...) {
    logCaught(component.info().name + "::" + name);
  }
}

// Calls `each` for the components of `object` and of all objects below it. Handlers may change the tree, so it walks a
// snapshot. Nested walks share one stack.
template <class Each>
void eachComponent(const SceneObject& object, const Each& each) {
  static std::vector<Ref<Component>> walked;
  const std::size_t begin = walked.size();
  object.visit(SceneObject::Search::All, [](const SceneObject& o) {
    for (const auto& c : o.components()) walked.push_back(c.get());
    return false;
  });
  const std::size_t end = walked.size();
  for (std::size_t i = begin; i < end; ++i)
    if (Component* const component = walked[i].get()) each(*component);
  walked.resize(begin);
}

// The copy of each object and component of the tree being cloned, by the slot of the original.
struct Counterparts {
  std::vector<Object*> bySlot;
  std::vector<std::uint32_t> used;

  void note(const Object& source, Object& copy) {
    if (bySlot.size() <= source.slot()) bySlot.resize(source.slot() + 256);
    bySlot[source.slot()] = &copy;
    used.push_back(source.slot());
  }
  Object* find(const Object* source) const {
    return source && source->slot() < bySlot.size() ? bySlot[source->slot()] : nullptr;
  }
  void clear() {
    for (const std::uint32_t slot : used) bySlot[slot] = nullptr;
    used.clear();
  }
};
Counterparts counterparts;

}  // namespace

void Lifecycle::activate(SceneObject& object, bool above) {
  const auto mark = [](const auto& self, SceneObject& o, bool on) -> void {
    o.activeInTree_ = on && o.active_ && !o.dying_;
    for (const auto& child : o.children_) self(self, *child, o.activeInTree_);
  };
  mark(mark, object, above);
  eachComponent(object, refresh);
}

void Lifecycle::refresh(Component& c) {
  if (c.object_->activeInTree_ && !c.created_) {
    c.created_ = true;
    guarded(c, "onCreated", &Component::onCreated);
  }
  // onCreated may have hidden or destroyed the component.
  const bool live = c.alive() && c.enabled_ && !c.dying_ && c.object_->activeInTree_;
  if (live != c.live_) {
    c.live_ = live;
    const Handlers& handlers = c.info().handlers;
    if (handlers.contact) c.object_->contactHandlers_ += live ? 1 : -1;
    if (handlers.frame) live ? withFrames.join(c) : withFrames.leave(c);
    if (handlers.frameEnd) live ? withFrameEnds.join(c) : withFrameEnds.leave(c);
    if (handlers.physicsStep) live ? withSteps.join(c) : withSteps.leave(c);
    if (live) {
      if (!c.started_) toStart.push_back(&c);
      guarded(c, "onEnabled", &Component::onEnabled);
    } else {
      guarded(c, "onDisabled", &Component::onDisabled);
    }
  }
  if (!c.object_->activeInTree_ || c.dying_) schedule::stopAll(c);
}

void Lifecycle::destroy(SceneObject& object) {
  if (object.dying_ || !object.alive()) return;
  object.dying_ = true;
  ++destructions;
  activate(object, false);
  eachComponent(object, [](Component& c) {
    if (c.dying_) return;
    c.dying_ = true;
    if (c.created_) guarded(c, "onDestroyed", &Component::onDestroyed);
  });
  object.visit(SceneObject::Search::All, [](const SceneObject& o) {
    const_cast<SceneObject&>(o).expire();
    for (const auto& c : o.components_) c->expire();
    return false;
  });
  destroyedObjects.push_back(detach(object));
  --destructions;
}

bool Lifecycle::isDestroying() { return destructions > 0; }

void Lifecycle::destroy(Component& component) {
  if (component.dying_) return;
  component.dying_ = true;
  refresh(component);
  if (component.created_) guarded(component, "onDestroyed", &Component::onDestroyed);
  component.expire();
  auto& siblings = component.object_->components_;
  const auto self =
      std::find_if(siblings.begin(), siblings.end(), [&](const auto& c) { return c.get() == &component; });
  destroyedComponents.push_back(std::move(*self));
  siblings.erase(self);
}

void Lifecycle::runStarted() {
  for (std::size_t i = 0; i < toStart.size(); ++i) {  // may grow during the loop
    Component* const component = toStart[i].get();
    if (!component || !component->live_ || component->started_) continue;
    component->started_ = true;
    guarded(*component, "onStarted", &Component::onStarted);
  }
  toStart.clear();
}

void Lifecycle::runFrameHandlers() {
  withFrames.walk([](Component& c) {
    if (c.started_) c.onFrame();
  });
}
void Lifecycle::runFrameEndHandlers() {
  withFrameEnds.walk([](Component& c) { c.onFrameEnd(); });
}
void Lifecycle::runPhysicsHandlers() {
  withSteps.walk([](Component& c) {
    if (c.started_) c.onPhysicsStep();
  });
}

void Lifecycle::tellContact(SceneObject& object, const Contact& contact) {
  for (std::size_t i = 0; i < object.components_.size(); ++i) {  // handlers may add and remove components
    Component& component = *object.components_[i];
    if (!component.info().handlers.contact || !component.live_ || !component.started_) continue;
    try {
      component.onContact(contact);
    } catch (...) {
      logCaught(component.info().name + "::onContact");
    }
  }
}

// Loops because destructors may destroy more objects. Components are freed first, as their destructors still use their
// objects.
void Lifecycle::freeDestroyed() {
  while (!destroyedObjects.empty() || !destroyedComponents.empty()) {
    const std::vector<std::unique_ptr<SceneObject>> objects = std::exchange(destroyedObjects, {});
    const std::vector<std::unique_ptr<Component>> components = std::exchange(destroyedComponents, {});
  }
}

std::unique_ptr<SceneObject> Lifecycle::makeRoot(std::string name, bool active) {
  auto root = std::make_unique<SceneObject>(std::move(name));
  root->isRoot_ = true;
  root->activeInTree_ = active;
  return root;
}

SceneObject& Lifecycle::rootOf(SceneObject& object) {
  SceneObject* top = &object;
  while (top->parent_) top = top->parent_;
  return *top;
}

SceneObject& Lifecycle::attach(std::unique_ptr<SceneObject> object, SceneObject& parent) {
  object->parent_ = &parent;
  parent.children_.push_back(std::move(object));
  if (parent.rectangle_) parent.rectangle_->childAdded(*parent.children_.back());
  return *parent.children_.back();
}

std::unique_ptr<SceneObject> Lifecycle::detach(SceneObject& object) {
  if (!object.parent_) return nullptr;
  auto& siblings = object.parent_->children_;
  // Searches from both ends, where most removed children are.
  std::size_t first = 0, last = siblings.size() - 1;
  while (siblings[first].get() != &object && siblings[last].get() != &object) ++first, --last;
  const std::size_t self = siblings[first].get() == &object ? first : last;
  std::unique_ptr<SceneObject> taken = std::move(siblings[self]);
  siblings.erase(siblings.begin() + std::ptrdiff_t(self));
  if (object.parent_->rectangle_) object.parent_->rectangle_->childRemoved(object);
  taken->parent_ = nullptr;
  return taken;
}

Component& Lifecycle::add(SceneObject& object, const ClassInfo& type) {
  // An object has only one rectangle, which other interface components may already have added.
  if (&type == &Rectangle::classInfo() && object.rectangle_) return *object.rectangle_;
  if (!type.make) throw std::logic_error(type.name + " is abstract and can't be added");
  object.components_.emplace_back(type.make());
  Component& component = *object.components_.back();
  component.info_ = &type;
  component.object_ = &object;
  component.onAdded();
  return component;
}

std::unique_ptr<SceneObject> Lifecycle::clone(const SceneObject& source) {
  auto made = std::make_unique<SceneObject>(source.name + "(Clone)");
  cloneInto(*made, source);
  const std::function<Object*(Object*)> map = [](Object* o) { return counterparts.find(o); };
  made->visit(SceneObject::Search::All, [&map](const SceneObject& o) {
    for (const auto& c : o.components_)
      for (const Field& field : c->info().fields())
        if (field.type().references) redirect(field.at(c->self()), field.type(), map);
    return false;
  });
  counterparts.clear();
  return made;
}

void Lifecycle::cloneInto(SceneObject& made, const SceneObject& source) {
  made.tag = source.tag;
  made.layer = source.layer;
  made.active_ = source.active_;
  made.localPosition_ = source.localPosition_;
  made.localRotation_ = source.localRotation_;
  made.localScale_ = source.localScale_;
  counterparts.note(source, made);
  made.components_.reserve(source.components_.size());
  for (const auto& from : source.components_) {
    Component& to = add(made, from->info());
    to.enabled_ = from->enabled_;
    for (const Field& field : from->info().fields()) field.type().assign(field.at(to.self()), field.at(from->self()));
    counterparts.note(*from, to);
  }
  made.children_.reserve(source.children_.size());
  for (const auto& child : source.children_)
    cloneInto(attach(std::make_unique<SceneObject>(child->name), made), *child);
}

}  // namespace engine
