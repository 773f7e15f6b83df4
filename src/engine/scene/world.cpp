#include "engine/scene/world.h"

#include "engine/scene/lifecycle.h"
#include "engine/scene/scenes.h"

namespace engine {

namespace {

// Destroys its object by a delayed call, which is dropped if the object is destroyed before.
struct Expiry : Component {
  LOCAL_COMPONENT(Expiry, Component)
  void end() { destroy(Ref<SceneObject>(&object())); }
};

Ref<SceneObject> placed(std::unique_ptr<SceneObject> object, const Ref<SceneObject>& parent, const Place* place) {
  // Objects created while the application ends go below the templates, so they never become active.
  SceneObject& above = parent ? *parent : quitting() ? *templateRoot() : *Scenes::active();
  SceneObject& made = Lifecycle::attach(std::move(object), above);
  if (place) {
    made.setPosition(place->position);
    made.setRotation(place->rotation);
  }
  const Ref<SceneObject> ref(&made);
  if (above.activeInTree()) Lifecycle::activate(made, true);
  return ref;
}

}  // namespace

Ref<SceneObject> create(std::string name, const Ref<SceneObject>& parent) {
  return placed(std::make_unique<SceneObject>(std::move(name)), parent, nullptr);
}

Ref<SceneObject> copy(const Ref<SceneObject>& source, const Ref<SceneObject>& parent) {
  return placed(Lifecycle::clone(*source), parent, nullptr);
}

Ref<SceneObject> copy(const Ref<SceneObject>& source, const Place& place, const Ref<SceneObject>& parent) {
  return placed(Lifecycle::clone(*source), parent, &place);
}

void destroy(const Ref<SceneObject>& object) {
  if (SceneObject* const o = object.get(); o && !Lifecycle::isRoot(*o)) Lifecycle::destroy(*o);
}

void destroy(const Ref<Component>& component) {
  if (component) Lifecycle::destroy(*component);
}

void destroyAfter(const Ref<SceneObject>& object, float seconds) {
  if (object) object->getOrAdd<Expiry>()->after(seconds, &Expiry::end);
}

Ref<SceneObject> findObject(std::string_view name) {
  for (const Ref<SceneObject>& root : sceneRoots())
    if (const Ref<SceneObject> found = root->findByName(name, SceneObject::Search::ActiveOnly)) return found;
  return {};
}

Ref<SceneObject> findPath(std::string_view path) {
  if (path.empty()) return {};
  for (const Ref<SceneObject>& root : sceneRoots())
    if (const Ref<SceneObject> found = root->find(path)) return found;
  return {};
}

}  // namespace engine
