// Calls the handlers of components in their order, and keeps the tree. Only the scene folder and the frame loop use
// this.
#pragma once

#include "engine/scene/scene_object.h"

namespace engine {

struct Lifecycle {
  // Makes activity below `object` follow from `above`, then tells every component that it changes something for.
  static void activate(SceneObject& object, bool above);
  static void refresh(Component& component);
  static void destroy(SceneObject& object);
  static void destroy(Component& component);
  static bool isDestroying();  // whether this is called by a handler of what goes

  // The frame's steps.
  static void runStarted();
  static void runFrameHandlers();
  static void runPhysicsHandlers();
  static void tellContact(SceneObject& object, const Contact& contact);
  static void freeDestroyed();

  // The hidden root of a scene; an inactive one holds templates.
  static std::unique_ptr<SceneObject> makeRoot(std::string name, bool active);
  static bool isRoot(const SceneObject& object) { return object.isRoot_; }
  static SceneObject& rootOf(SceneObject& object);

  // Under a parent as its last child, without a handler called yet.
  static SceneObject& attach(std::unique_ptr<SceneObject> object, SceneObject& parent);
  static std::unique_ptr<SceneObject> detach(SceneObject& object);
  static Component& add(SceneObject& object, const ClassInfo& type);
  static std::unique_ptr<SceneObject> clone(const SceneObject& source);

 private:
  static void cloneInto(SceneObject& copy, const SceneObject& source);
};

}  // namespace engine
