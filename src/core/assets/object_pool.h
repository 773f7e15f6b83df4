// Pool of template instances: effects, floating texts, the units of a battle.
//
//   const auto pool = ObjectPool::Instance();
//   const auto spark = pool->doInstantiate(pool->loadingprefabs->getPrefab("spark"), place, engine::noRotation);
//   pool->doDestroy(spark, 0.5f);   // goes back after half a second of game time
//
// A delayed return applies only to the use during which it was requested. If the instance has been reused since, the
// return is ignored.
#pragma once

#include <cstdint>
#include <unordered_map>
#include <vector>

#include "core/assets/loading_prefabs.h"
#include "core/base/game_object.h"
#include "core/base/singleton.h"

class ObjectPool : public Singleton<ObjectPool> {
  COMPONENT(ObjectPool, Singleton<ObjectPool>)

  // False while one scene replaces another: no instances are handed out, and calls for a delayed return are ignored.
  bool isPooling = true;
  bool IsInit = false;  // true once the scene has finished loading
  engine::Ref<LoadingPrefabs> loadingprefabs;
  int usingCount = 0;  // instances handed out that were reused
  int newCount = 0;    // reusable instances created because none was free

  // Returns an active instance; nullptr if there is no template, or pooling is off. Without a position and rotation, a
  // reused instance keeps its last local ones; it always keeps its scale.
  GameObject doInstantiate(const GameObject& prefab);
  GameObject doInstantiate(const GameObject& prefab, engine::Vec3 position, engine::Quat rotation);
  // Returns the instance to the pool, with `t` after that many seconds of game time. Destroys objects that don't belong
  // to the pool.
  void doDestroy(const GameObject& go);
  void doDestroy(const GameObject& go, float t);
  // Number of the instance's current use; changes on its return. Keep it beside a reference to an instance that may be
  // returned by other code.
  static int useOf(const GameObject& go);

  // Creates a free instance in advance, unless there are `GetMaxPoolCount` already.
  void Pool(const GameObject& prefab);
  static constexpr int MAX_POOL_COUNT = 5;
  int GetMaxPoolCount() const { return IsInit ? 1 : MAX_POOL_COUNT; }

  void ClearReuse();  // returns all instances to the pool
  void Dispose();     // destroys all instances
  void init();        // empties and restarts the pool

  void onCreated() override { init(); }
  void onFrame() override;

 private:
  struct TimeEvent {
    double time;  // game time
    GameObject gameObject;
    int use;
  };
  using Stock = std::vector<GameObject>;  // the free instances of a template; last in, first out
  struct PooledInstance;

  Stock& stockOf(const GameObject& prefab);
  GameObject take(const GameObject& prefab, const engine::Place* place);
  GameObject make(const GameObject& prefab, const engine::Place& place);
  static PooledInstance* pooledInstanceOf(const GameObject& go);

  std::unordered_map<std::uint64_t, Stock> stocks;  // by template
  std::vector<GameObject> createList;               // all instances of the pool
  std::vector<TimeEvent> usedEventList;
  GameObject poolRootObject;  // parent of the free instances
};
