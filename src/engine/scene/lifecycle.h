// Calls the handlers of components in their order, and maintains the tree of objects. Only for the scene folder,
// templates, physics and the frame loop.
#pragma once

#include "engine/scene/scene_object.h"

namespace engine {

struct Lifecycle {
  // Updates which objects, from `object` downwards, are active in the tree, where `above` is the state of its parent,
  // and calls the handlers of the components that this affects.
  static void activate(SceneObject& object, bool above);
  static void refresh(Component& component);
  static void destroy(SceneObject& object);
  static void destroy(Component& component);
  static bool isDestroying();  // whether a handler of something being destroyed is running

  // Steps of a frame, called by the frame loop and the physics simulation.
  static void runStarted();
  static void runFrameHandlers();
  static void runFrameEndHandlers();
  static void runPhysicsHandlers();
  static void tellContact(SceneObject& object, const Contact& contact);
  static void freeDestroyed();

  // Makes a hidden root for a scene, for kept objects or for templates. Objects below an inactive root aren't active.
  static std::unique_ptr<SceneObject> makeRoot(std::string name, bool active);
  static bool isRoot(const SceneObject& object) { return object.isRoot_; }
  static SceneObject& rootOf(SceneObject& object);

  // Adds the object to a parent as its last child. Calls no handlers yet.
  static SceneObject& attach(std::unique_ptr<SceneObject> object, SceneObject& parent);
  static std::unique_ptr<SceneObject> detach(SceneObject& object);
  static Component& add(SceneObject& object, const ClassInfo& type);
  static std::unique_ptr<SceneObject> clone(const SceneObject& source);

 private:
  static void cloneInto(SceneObject& copy, const SceneObject& source);
};

}  // namespace engine
