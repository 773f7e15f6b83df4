#include "core/game_end.h"

#include <utility>
#include <vector>

#include "core/object_pool.h"
#include "engine/scene/world.h"

using namespace engine;

namespace {

std::vector<Ref<SceneObject>> singletons;  // in the order of their making

}  // namespace

void GameEnd::AddSingleton(const Ref<SceneObject>& go) { singletons.push_back(go); }

void GameEnd::DestorySingletonAndGameStart() {
  ObjectPool::Instance()->Dispose();
  for (const Ref<SceneObject>& singleton : std::exchange(singletons, {})) destroy(singleton);
  loadScene("GameStart");
}
