// Instances of templates that are used again and again: effects, floating texts, the units of a battle.
//
//   const auto pool = ObjectPool::Instance();
//   const auto spark = pool->doInstantiate(pool->loadingprefabs->getPrefab("spark"), place, engine::noRotation);
//   pool->doDestroy(spark, 0.5f);   // goes back after half a second of game time
//
// A return counts for the use in which it was asked for: one that comes late, or twice, takes nothing from the next
// owner.
#pragma once

#include <cstdint>
#include <unordered_map>
#include <vector>

#include "core/assets/loading_prefabs.h"
#include "core/base/game_object.h"
#include "core/base/singleton.h"

class ObjectPool : public Singleton<ObjectPool> {
  COMPONENT(ObjectPool, Singleton<ObjectPool>)

  bool isPooling = true;  // off while a scene loads: then nothing is handed out, and no delayed return is taken
  bool IsInit = false;    // the scene has finished loading
  engine::Ref<LoadingPrefabs> loadingprefabs;
  int usingCount = 0;  // hand-outs that a free instance served
  int newCount = 0;    // hand-outs that made one

  // An active instance; none without a template. One that was used before has the position, rotation and scale that it
  // last had within its parent, unless told otherwise.
  GameObject doInstantiate(const GameObject& prefab);
  GameObject doInstantiate(const GameObject& prefab, engine::Vec3 position, engine::Quat rotation);
  // What is not from here is destroyed.
  void doDestroy(const GameObject& go);
  void doDestroy(const GameObject& go, float t);
  // Changes when the instance goes back: whoever keeps one that may return by itself keeps this beside it.
  static int useOf(const GameObject& go);

  // Makes a free instance in advance.
  void Pool(const GameObject& prefab);
  static constexpr int MAX_POOL_COUNT = 5;
  int GetMaxPoolCount() const { return IsInit ? 1 : MAX_POOL_COUNT; }

  void ClearReuse();  // takes all back
  void Dispose();     // destroys all
  void init();        // begins anew

  void onCreated() override { init(); }
  void onFrame() override;

 private:
  struct TimeEvent {
    double time;  // game time
    GameObject gameObject;
    int use;
  };
  using Stock = std::vector<GameObject>;  // the free instances of a template
  struct Loan;

  Stock& stockOf(const GameObject& prefab);
  GameObject take(const GameObject& prefab, const engine::Place* place);
  GameObject make(const GameObject& prefab, const engine::Place& place);
  static Loan* loanOf(const GameObject& go);

  std::unordered_map<std::uint64_t, Stock> stocks;  // by template
  std::vector<GameObject> createList;               // all that it made
  std::vector<TimeEvent> usedEventList;
  GameObject poolRootObject;  // holds the free ones
};
