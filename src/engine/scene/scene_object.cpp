#include "engine/scene/scene_object.h"

#include <algorithm>

#include "engine/scene/lifecycle.h"
#include "engine/ui/rectangle.h"

namespace engine {

SceneObject::SceneObject(std::string objectName) : name(std::move(objectName)) {}
SceneObject::~SceneObject() = default;

void SceneObject::setLayerOfTree(int number) {
  layer = number;
  for (const auto& child : children_) child->setLayerOfTree(number);
}

void SceneObject::setActive(bool on) {
  if (active_ == on) return;
  active_ = on;
  if (rectangle_) rectangle_->shownChanged();
  if (parent_ && parent_->activeInTree_ && alive()) Lifecycle::activate(*this, true);
}

Ref<SceneObject> SceneObject::parent() const { return parent_ && !parent_->isRoot_ ? parent_ : nullptr; }

void SceneObject::setParent(const Ref<SceneObject>& parent, Keep keep) {
  SceneObject* const next = parent ? parent.get() : parent_ ? &Lifecycle::rootOf(*this) : nullptr;
  if (!alive() || !next || next->isWithin(*this)) return;
  const Pose pose = world();
  Lifecycle::attach(Lifecycle::detach(*this), *next);
  if (keep == Keep::World) {
    setRotation(pose.rotation);
    const Vec3 above = next->scale();
    const auto share = [](float own, float parents) { return parents != 0 ? own / parents : own; };
    localScale_ = {share(pose.scale.x, above.x), share(pose.scale.y, above.y), share(pose.scale.z, above.z)};
    setPosition(pose.position);
  }
  moved();
  if (next->activeInTree_ != activeInTree_ || !activeInTree_) Lifecycle::activate(*this, next->activeInTree_);
}

Ref<SceneObject> SceneObject::child(int index) const {
  return index >= 0 && index < childCount() ? children_[std::size_t(index)].get() : nullptr;
}

int SceneObject::siblingIndex() const {
  if (!parent_) return 0;
  const auto& siblings = parent_->children_;
  return int(std::find_if(siblings.begin(), siblings.end(), [this](const auto& o) { return o.get() == this; }) -
             siblings.begin());
}

void SceneObject::setSiblingIndex(int index) {
  if (!parent_) return;
  auto& siblings = parent_->children_;
  const auto from = siblings.begin() + siblingIndex();
  const auto last = siblings.end() - 1;
  const auto to = index < 0 || index >= int(siblings.size()) ? last : siblings.begin() + index;
  if (from < to) std::rotate(from, from + 1, to + 1);
  if (to < from) std::rotate(to, from, from + 1);
  if (parent_->rectangle_) parent_->rectangle_->childrenChanged();
}

bool SceneObject::isWithin(const SceneObject& ancestor) const {
  for (const SceneObject* o = this; o; o = o->parent_)
    if (o == &ancestor) return true;
  return false;
}

Component& SceneObject::add(const ClassInfo& type) {
  Component& component = Lifecycle::add(*this, type);
  Lifecycle::refresh(component);
  return component;
}

Component* SceneObject::get(const ClassInfo& type) const {
  for (const auto& component : components_)
    if (component->info().derivesFrom(type)) return component.get();
  return nullptr;
}

Ref<SceneObject> SceneObject::find(std::string_view path) const {
  const SceneObject* at = this;
  while (!path.empty()) {
    const std::size_t slash = std::min(path.find('/'), path.size());
    const std::string_view step = path.substr(0, slash);
    path.remove_prefix(std::min(slash + 1, path.size()));
    if (step.empty()) continue;
    const auto next = std::find_if(at->children_.begin(), at->children_.end(),
                                   [step](const auto& child) { return child->name == step; });
    if (next == at->children_.end()) return {};
    at = next->get();
  }
  return const_cast<SceneObject*>(at);
}

Ref<SceneObject> SceneObject::findByName(std::string_view wanted, Search search) const {
  const SceneObject* found = nullptr;
  visit(search, [&](const SceneObject& o) {
    if (o.name != wanted || o.isRoot_) return false;
    found = &o;
    return true;
  });
  return const_cast<SceneObject*>(found);
}

std::string SceneObject::path() const {
  const std::string above = parent_ && !parent_->isRoot_ ? parent_->path() + "/" : "";
  return above + name;
}

Vec3 SceneObject::localPosition() const {
  if (rectangle_) rectangle_->settle();
  return localPosition_;
}

void SceneObject::setLocalPosition(Vec3 position) {
  if (rectangle_) position = rectangle_->moveTo(position);
  if (localPosition_ == position) return;
  localPosition_ = position;
  moved();
}

void SceneObject::setLocalRotation(Quat rotation) {
  if (localRotation_ == rotation) return;
  localRotation_ = rotation;
  moved();
}

void SceneObject::setLocalScale(Vec3 scale) {
  if (localScale_ == scale) return;
  localScale_ = scale;
  moved();
}

void SceneObject::setPosition(Vec3 position) { setLocalPosition(fromParent(position)); }

void SceneObject::setRotation(Quat rotation) {
  setLocalRotation(parent_ ? inverse(parent_->rotation()) * rotation : rotation);
}

void SceneObject::resetLocal() {
  setLocalPosition(Vec3(0));
  setLocalRotation(noRotation);
  setLocalScale(Vec3(1));
}

Vec3 SceneObject::toWorld(Vec3 point) const {
  const Pose& pose = world();
  return pose.position + pose.rotation * (pose.scale * point);
}

Vec3 SceneObject::toLocal(Vec3 point) const {
  const Pose& pose = world();
  const Vec3 apart = point - pose.position;
  const Vec3 turned = pose.rotation == noRotation ? apart : inverse(pose.rotation) * apart;
  if (pose.scale == Vec3(1)) return turned;
  const auto share = [](float length, float scale) { return scale != 0 ? length / scale : 0; };
  return {share(turned.x, pose.scale.x), share(turned.y, pose.scale.y), share(turned.z, pose.scale.z)};
}

std::uint32_t SceneObject::transformVersion() const {
  world();
  return moves_;
}

const SceneObject::Pose& SceneObject::workedOut() const {
  if (rectangle_) rectangle_->settle();
  if (!stale_) return world_;
  stale_ = false;
  ++moves_;
  if (!parent_ || parent_->isRoot_) return world_ = {localPosition_, localRotation_, localScale_};
  const Pose& above = parent_->world();
  return world_ = {above.position + above.rotation * (above.scale * localPosition_), above.rotation * localRotation_,
                   above.scale * localScale_};
}

void SceneObject::moved() {
  // If this is already marked, so are all objects below it.
  if (stale_) return;
  stale_ = true;
  for (const auto& child : children_) child->moved();
}

Vec3 SceneObject::fromParent(Vec3 point) const { return parent_ ? parent_->toLocal(point) : point; }

}  // namespace engine
