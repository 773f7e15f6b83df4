#include "core/base/singleton.h"

#include "core/base/until_restart.h"
#include "engine/scene/world.h"

using namespace engine;

Component* findOrMakeSingleton(const ClassInfo& type) {
  Component* found = nullptr;
  for (const GameObject& root : sceneRoots())
    if (root->visit(SceneObject::Search::ActiveOnly, [&](const SceneObject& o) { return (found = o.get(type)); }))
      return found;
  if (quitting()) return nullptr;

  const GameObject object = create(type.name);
  Component& made = object->add(type);
  object->name = "(singleton) " + type.name;
  keepAcrossLoads(object);
  UntilRestart::AddSingleton(object);
  return &made;
}
