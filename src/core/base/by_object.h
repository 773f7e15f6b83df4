// Finds the component of one type of an object in constant time, for classes that are looked up many times a frame.
#pragma once

#include <vector>

#include "core/base/game_object.h"

template <class T>
class ByObject {
 public:
  // Call this in the component's onAdded.
  void add(T& component) {
    const std::size_t slot = component.object().slot();
    if (components.size() <= slot) components.resize(slot + 1);
    components[slot] = component;
  }
  // nullptr if the object has no such component.
  T* of(const engine::SceneObject& object) const {
    return object.slot() < components.size() ? components[object.slot()].get() : nullptr;
  }
  T* of(const GameObject& object) const { return object ? of(*object) : nullptr; }

 private:
  std::vector<engine::Ref<T>> components;  // by the object's slot, which is unique among living objects
};
