#include "engine/scene/scenes.h"

#include <algorithm>
#include <memory>

#include "engine/base/log.h"
#include "engine/scene/lifecycle.h"

namespace engine {

namespace {

struct Load {
  std::uint64_t id;
  std::string name;
  bool beside;
};

std::vector<std::unique_ptr<SceneObject>> scenes;  // the active one first
std::unique_ptr<SceneObject> kept;
std::unique_ptr<SceneObject> templates;
std::function<bool(const std::string&, const Ref<SceneObject>&)> source;

std::vector<Load> pending;
std::vector<std::string> unloads;
std::vector<std::uint64_t> failures;
std::uint64_t lastLoad = 0;
bool ending = false;

auto findScene(const std::string& name) {
  return std::find_if(scenes.begin(), scenes.end(), [&name](const auto& scene) { return scene->name == name; });
}

void empty(SceneObject& root) {
  while (root.childCount() > 0) Lifecycle::destroy(*root.children().back());
}

// Builds a scene completely, with its references resolved, before any handler runs.
std::unique_ptr<SceneObject> build(const std::string& name) {
  std::unique_ptr<SceneObject> root = Lifecycle::makeRoot(name, false);
  const bool found = source && guarded("scene " + name, [&] {
                       if (!source(name, root.get())) throw std::runtime_error("there is no such scene");
                     });
  return found ? std::move(root) : nullptr;
}

bool open(const std::string& name, bool beside) {
  std::unique_ptr<SceneObject> root = build(name);
  if (!root) return false;
  SceneObject& opened = *root;
  if (!beside) {
    Scenes::clear();
    scenes.clear();
  }
  scenes.push_back(std::move(root));
  Lifecycle::activate(opened, true);
  return true;
}

void unload(const std::string& name) {
  const auto scene = findScene(name);
  if (scene == scenes.end() || scenes.size() == 1) return;
  empty(**scene);
  scenes.erase(scene);
}

// Queues a load. One that replaces the scene cancels a pending one that would have replaced it, too.
std::uint64_t ask(const std::string& name, bool beside) {
  if (!beside) std::erase_if(pending, [](const Load& load) { return !load.beside; });
  pending.push_back({++lastLoad, name, beside});
  return lastLoad;
}

}  // namespace

SceneObject* Scenes::active() {
  if (scenes.empty()) open();
  return scenes.front().get();
}

void Scenes::open() {
  ending = false;
  if (!kept) kept = Lifecycle::makeRoot("(kept)", true);
  if (!templates) templates = Lifecycle::makeRoot("(templates)", false);
  if (scenes.empty()) scenes.push_back(Lifecycle::makeRoot("", true));
}

void Scenes::runLoads() {
  for (const std::string& name : std::exchange(unloads, {})) unload(name);
  for (const Load& load : std::exchange(pending, {}))
    if (!engine::open(load.name, load.beside)) failures.push_back(load.id);
}

void Scenes::clear() {
  for (const auto& scene : scenes) engine::empty(*scene);
}

void Scenes::empty() {
  if (ending) return;
  onQuitting()();
  ending = true;
  pending.clear();
  clear();
  if (kept) engine::empty(*kept);
  schedule::clear();
  Lifecycle::freeDestroyed();
}

void Scenes::close() {
  if (templates) engine::empty(*templates);
  Lifecycle::freeDestroyed();
  scenes.clear();
  kept.reset();
  templates.reset();
}

bool SceneLoad::done() const {
  return std::none_of(pending.begin(), pending.end(), [this](const Load& load) { return load.id == id_; });
}
bool SceneLoad::failed() const { return std::find(failures.begin(), failures.end(), id_) != failures.end(); }

bool loadScene(const std::string& name) {
  // Objects that are being destroyed can't be removed yet, so the scene is replaced after this frame.
  if (Lifecycle::isDestroying()) return ask(name, false) > 0;
  std::erase_if(pending, [](const Load& load) { return !load.beside; });
  return open(name, false);
}

SceneLoad loadSceneAsync(const std::string& name) { return SceneLoad(ask(name, false)); }
SceneLoad loadSceneBeside(const std::string& name) { return SceneLoad(ask(name, true)); }

void unloadScene(const std::string& name) { unloads.push_back(name); }

std::string activeSceneName() { return Scenes::active()->name; }

bool setActiveScene(const std::string& name) {
  const auto scene = findScene(name);
  if (scene == scenes.end()) return false;
  std::rotate(scenes.begin(), scene, scene + 1);
  return true;
}

bool isSceneLoaded(const std::string& name) { return findScene(name) != scenes.end(); }

void setSceneSource(std::function<bool(const std::string&, const Ref<SceneObject>&)> newSource) {
  source = std::move(newSource);
}

std::vector<Ref<SceneObject>> sceneRoots() {
  std::vector<Ref<SceneObject>> roots;
  for (const auto& scene : scenes) roots.push_back(scene.get());
  if (kept) roots.push_back(kept.get());
  return roots;
}

void keepAcrossLoads(const Ref<SceneObject>& object) {
  if (!object || ending) return;
  SceneObject* top = object.get();
  while (const Ref<SceneObject> above = top->parent()) top = above.get();
  if (&Lifecycle::rootOf(*top) != kept.get()) Lifecycle::attach(Lifecycle::detach(*top), *kept);
}

Ref<SceneObject> templateRoot() { return templates.get(); }

bool quitting() { return ending; }

Event<>& onQuitting() {
  static Event<> event;
  return event;
}

}  // namespace engine
