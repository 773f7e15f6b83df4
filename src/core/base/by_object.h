// Components of one kind by their objects, for classes that are asked for many times a frame: no search, and no other
// component is touched on the way.
#pragma once

#include <vector>

#include "core/base/game_object.h"

template <class T>
class ByObject {
 public:
  // In the component's onAdded.
  void add(T& component) {
    const std::size_t slot = component.object().slot();
    if (components.size() <= slot) components.resize(slot + 1);
    components[slot] = component;
  }
  // Null when the object has none.
  T* of(const engine::SceneObject& object) const {
    return object.slot() < components.size() ? components[object.slot()].get() : nullptr;
  }
  T* of(const GameObject& object) const { return object ? of(*object) : nullptr; }

 private:
  std::vector<engine::Ref<T>> components;  // by the slot of the object, which no other living thing has
};
