// Making, copying, destroying and finding objects, and the scenes that hold them.
#pragma once

#include <functional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/event.h"
#include "engine/scene/scene_object.h"

namespace engine {

// In the active scene, or under a parent.
Ref<SceneObject> create(std::string name, const Ref<SceneObject>& parent = {});

// A deep copy of a template or a living object, named "...(Clone)". References inside the source point into the copy;
// the active flag is kept. `place` is in the world.
struct Place {
  Vec3 position{0};
  Quat rotation = noRotation;
};
Ref<SceneObject> copy(const Ref<SceneObject>& source, const Ref<SceneObject>& parent = {});
Ref<SceneObject> copy(const Ref<SceneObject>& source, const Place& place, const Ref<SceneObject>& parent = {});

// Takes effect at once: handlers run, every Ref reads as none, the parent no longer holds it. Only the memory stays to
// the end of the frame, since an object often destroys itself inside its own handler. None does nothing.
void destroy(const Ref<SceneObject>& object);
void destroy(const Ref<Component>& component);
void destroyAfter(const Ref<SceneObject>& object, float seconds);  // game time

// The hidden roots of the loaded scenes, the active one first, the one of kept objects last.
std::vector<Ref<SceneObject>> sceneRoots();
// Active objects of the loaded scenes by bare name; by path also hidden ones, with or without a leading "/".
Ref<SceneObject> findObject(std::string_view name);
Ref<SceneObject> findPath(std::string_view path);
// The first of a type in the loaded scenes, active objects only unless asked otherwise.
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

// The whole object, from the top of its tree down, survives scene loads.
void keepAcrossLoads(const Ref<SceneObject>& object);
// Where templates stand: an object here is never active and no look-up finds it.
Ref<SceneObject> templateRoot();

// Scenes.
class SceneLoad {
 public:
  explicit SceneLoad(std::uint64_t id = 0) : id_(id) {}
  bool done() const;
  float progress() const;  // 0 to 1
  bool failed() const;     // no such scene; the old one stays

 private:
  std::uint64_t id_;
};
// Both take the place of the current scene: its objects go, but for those that are kept. The first loads inside the
// call, unless that comes from something that is being destroyed, and drops a load that is under way; the second loads
// between two frames.
bool loadScene(const std::string& name);
SceneLoad loadSceneAsync(const std::string& name);
// Beside the scenes that are open, and away again: between two frames. The last one stays.
SceneLoad loadSceneBeside(const std::string& name);
void unloadScene(const std::string& name);
std::string activeSceneName();
bool setActiveScene(const std::string& name);
bool isSceneLoaded(const std::string& name);
// Who fills an empty scene with its objects; false when there is no such scene.
void setSceneSource(std::function<bool(const std::string& name, const Ref<SceneObject>& root)> source);

// True from the moment at which the application ends: managers are no longer made anew. Objects still are, but never
// become active.
bool quitting();
Event<>& onQuitting();

}  // namespace engine
