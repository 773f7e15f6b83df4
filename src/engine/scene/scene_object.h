// Object in a scene: a name, a place in the tree, a transform and its components. Interface elements are scene objects,
// too; their position is set by their Rectangle.
#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/math.h"
#include "engine/scene/component.h"

namespace engine {

class Rectangle;

// Pointer to a rectangle. Like a Ref, it throws when used while null.
class RectanglePointer {
 public:
  explicit RectanglePointer(Rectangle* rectangle) : rectangle_(rectangle) {}
  operator Rectangle*() const { return rectangle_; }
  Rectangle* operator->() const { return &**this; }
  Rectangle& operator*() const {
    if (!rectangle_) throwNone();
    return *rectangle_;
  }

 private:
  [[noreturn]] static void throwNone();

  Rectangle* rectangle_;
};

enum class Keep { Local, World };  // which pose stays the same when the parent changes

class SceneObject final : public Object {
 public:
  explicit SceneObject(std::string name);
  ~SceneObject() override;

  std::string name;
  std::string tag;
  int layer = 0;
  void setLayerOfTree(int number);

  // `active` is the object's own flag, `activeInTree` whether it and all its ancestors are active.
  bool active() const { return active_; }
  bool activeInTree() const { return activeInTree_; }
  void setActive(bool on);

  // ---- Tree: the order of children is the order of drawing, layout and search
  Ref<SceneObject> parent() const;  // null for an object at the top of its scene
  void setParent(const Ref<SceneObject>& parent, Keep keep = Keep::Local);
  int childCount() const { return int(children_.size()); }
  Ref<SceneObject> child(int index) const;  // null if out of range
  const std::vector<std::unique_ptr<SceneObject>>& children() const { return children_; }
  int siblingIndex() const;
  void setSiblingIndex(int index);
  void toFirstSibling() { setSiblingIndex(0); }
  void toLastSibling() { setSiblingIndex(-1); }
  bool isWithin(const SceneObject& ancestor) const;  // true for the object itself

  // ---- Components
  template <class T>
  Ref<T> add() {
    return static_cast<T*>(&add(T::classInfo()));
  }
  Component& add(const ClassInfo& type);
  template <class T>
  Ref<T> get() const {
    return static_cast<T*>(get(T::classInfo()));
  }
  Component* get(const ClassInfo& type) const;
  template <class T>
  Ref<T> getOrAdd() {
    const Ref<T> there = get<T>();
    return there ? there : add<T>();
  }
  const std::vector<std::unique_ptr<Component>>& components() const { return components_; }

  // Searches in the object itself first, then depth first in child order. A type also finds its subclasses. Returns
  // null if there is none.
  enum class Search { All, ActiveOnly };
  template <class T>
  Ref<T> getInChildren(Search search = Search::All) const {
    Component* found = nullptr;
    visit(search, [&found](const SceneObject& o) { return (found = o.get(T::classInfo())) != nullptr; });
    return static_cast<T*>(found);
  }
  template <class T>
  std::vector<Ref<T>> getAllInChildren(Search search = Search::All) const {
    std::vector<Ref<T>> found;
    visit(search, [&found](const SceneObject& o) {
      for (const auto& c : o.components_)
        if (c->info().derivesFrom(T::classInfo())) found.push_back(static_cast<T*>(c.get()));
      return false;
    });
    return found;
  }
  template <class T>
  Ref<T> getInParents() const {
    for (const SceneObject* o = this; o; o = o->parent_)
      if (Component* found = o->get(T::classInfo())) return static_cast<T*>(found);
    return {};
  }
  // Finds a child by a path of names such as "Mid/Panel"; "" is the object itself.
  Ref<SceneObject> find(std::string_view path) const;
  Ref<SceneObject> findByName(std::string_view name, Search search = Search::All) const;
  // Path from the top of the scene, as "Canvas/Mid/Panel", for log lines.
  std::string path() const;
  // Calls `stop` on the object and all below it until it returns true. Returns whether it did.
  template <class Stop>
  bool visit(Search search, const Stop& stop) const {
    if (search == Search::ActiveOnly && !activeInTree_) return false;
    if (stop(*this)) return true;
    for (std::size_t i = 0; i < children_.size(); ++i)
      if (children_[i]->visit(search, stop)) return true;
    return false;
  }

  // ---- Transform
  Vec3 localPosition() const;
  Quat localRotation() const { return localRotation_; }
  Vec3 localScale() const { return localScale_; }
  Vec3 position() const { return world().position; }
  Quat rotation() const { return world().rotation; }
  Vec3 scale() const { return world().scale; }
  void setLocalPosition(Vec3 position);
  void setLocalRotation(Quat rotation);
  void setLocalScale(Vec3 scale);
  void setPosition(Vec3 position);
  void setRotation(Quat rotation);
  void resetLocal();  // zero, no rotation, scale one
  Vec3 localEuler() const { return toEuler(localRotation_); }
  Vec3 euler() const { return toEuler(rotation()); }
  Vec3 forward() const { return rotation() * axis::forward; }
  Vec3 right() const { return rotation() * axis::right; }
  Vec3 up() const { return rotation() * axis::up; }
  Vec3 toWorld(Vec3 localPoint) const;
  Vec3 toLocal(Vec3 worldPoint) const;
  // A number that changes whenever the world transform has changed.
  std::uint32_t transformVersion() const;

  // Null if the object isn't an interface element.
  RectanglePointer rectangle() const { return RectanglePointer(rectangle_); }
  // Whether an active component of this object handles contacts.
  bool handlesContacts() const { return contactHandlers_ > 0; }

 private:
  friend struct Lifecycle;
  friend class Rectangle;

  struct Pose {
    Vec3 position{0};
    Quat rotation = noRotation;
    Vec3 scale{1};
  };

  const Pose& world() const { return stale_ || rectangle_ ? workedOut() : world_; }
  const Pose& workedOut() const;
  // Marks the world transforms of this object and all below it as outdated.
  void moved();
  Vec3 fromParent(Vec3 worldPoint) const;

  SceneObject* parent_ = nullptr;  // the scene's hidden root if the object is at the top
  std::vector<std::unique_ptr<SceneObject>> children_;
  std::vector<std::unique_ptr<Component>> components_;
  Rectangle* rectangle_ = nullptr;

  Vec3 localPosition_{0};
  Quat localRotation_ = noRotation;
  Vec3 localScale_{1};
  mutable Pose world_;
  mutable std::uint32_t moves_ = 0;
  mutable bool stale_ = true;

  int contactHandlers_ = 0;
  bool active_ = true;
  bool activeInTree_ = false;
  bool isRoot_ = false;  // a scene's hidden root
  bool dying_ = false;
};

}  // namespace engine
