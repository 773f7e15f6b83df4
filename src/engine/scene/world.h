// Making, copying, destroying and finding objects, and the scenes that hold them.
#pragma once

#include <functional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/event.h"
#include "engine/scene/scene_object.h"

namespace engine {

// Creates an object in the active scene, or below `parent`.
Ref<SceneObject> create(std::string name, const Ref<SceneObject>& parent = {});

// Makes a deep copy of a template or another object, named "...(Clone)". References from one part of the source to
// another refer to the copied parts; the active flag is copied. `place` is in world coordinates.
struct Place {
  Vec3 position{0};
  Quat rotation = noRotation;
};
Ref<SceneObject> copy(const Ref<SceneObject>& source, const Ref<SceneObject>& parent = {});
Ref<SceneObject> copy(const Ref<SceneObject>& source, const Place& place, const Ref<SceneObject>& parent = {});

// Destroys at once: handlers run, every Ref becomes null, and the parent loses the child. Only the memory is kept until
// the end of the frame, since an object often destroys itself inside its own handler. A null reference is ignored.
void destroy(const Ref<SceneObject>& object);
void destroy(const Ref<Component>& component);
void destroyAfter(const Ref<SceneObject>& object, float seconds);  // game time

// Returns the hidden roots of the loaded scenes: the active scene first, the root of kept objects last.
std::vector<Ref<SceneObject>> sceneRoots();
// Find an object in the loaded scenes: findObject by name, only if active; findPath by its path, with or without a
// leading "/", also if hidden.
Ref<SceneObject> findObject(std::string_view name);
Ref<SceneObject> findPath(std::string_view path);
// Finds the first component of a type in the loaded scenes, by default only on active objects.
template <class T>
Ref<T> findFirst(SceneObject::Search search = SceneObject::Search::ActiveOnly) {
  for (const Ref<SceneObject>& root : sceneRoots())
    if (const Ref<T> found = root->getInChildren<T>(search)) return found;
  return {};
}
template <class T>
std::vector<Ref<T>> findAll(SceneObject::Search search = SceneObject::Search::ActiveOnly) {
  std::vector<Ref<T>> all;
  for (const Ref<SceneObject>& root : sceneRoots()) {
    const std::vector<Ref<T>> found = root->getAllInChildren<T>(search);
    all.insert(all.end(), found.begin(), found.end());
  }
  return all;
}

// Lets the object, with the whole tree that it is in, survive scene loads.
void keepAcrossLoads(const Ref<SceneObject>& object);
// Parent of templates: objects here are never active, and searches don't find them.
Ref<SceneObject> templateRoot();

// ---- Scenes
class SceneLoad {
 public:
  explicit SceneLoad(std::uint64_t id = 0) : id_(id) {}
  bool done() const;
  bool failed() const;  // the scene is missing or damaged; the old one remains

 private:
  std::uint64_t id_;
};
// These replace all open scenes and destroy their objects, except kept ones. A pending load of this kind is cancelled.
// loadScene loads within the call, or after this frame if called while something is being destroyed. loadSceneAsync
// loads between two frames.
bool loadScene(const std::string& name);
SceneLoad loadSceneAsync(const std::string& name);
// These add a scene to the open ones, and remove one, between two frames. The last scene can't be removed.
SceneLoad loadSceneBeside(const std::string& name);
void unloadScene(const std::string& name);
std::string activeSceneName();
bool setActiveScene(const std::string& name);
bool isSceneLoaded(const std::string& name);
// Sets the function that fills an empty scene with its objects; it returns false if there is no such scene.
void setSceneSource(std::function<bool(const std::string& name, const Ref<SceneObject>& root)> source);

// True once the application is ending; onQuitting is raised just before. From then on managers aren't created again,
// and new objects without a parent never become active.
bool quitting();
Event<>& onQuitting();

}  // namespace engine
