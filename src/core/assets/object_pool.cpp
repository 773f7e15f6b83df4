/*
 * Recycles copies of templates: a request pops a free instance from the template's stock, or makes
 * a new one if the stock is empty. A return deactivates the instance, moves it under
 * poolRootObject and pushes it onto the stock again. Delayed returns wait in usedEventList until
 * onFrame finds them due. They carry the use number that was current at the request, and a return
 * raises that number, which makes older requests void.
 */
#include "core/assets/object_pool.h"

#include <utility>

#include "core/assets/reusable.h"
#include "core/base/by_object.h"
#include "engine/scene/clock.h"
#include "engine/scene/world.h"

using namespace engine;

REGISTER(ObjectPool)
REGISTER(Reusable)

// Marks each instance that the pool has created.
struct ObjectPool::PooledInstance : Component {
  LOCAL_COMPONENT(PooledInstance, Component)
  GameObject prefab;
  GameObject freeParent;  // parent of the template's free instances
  int use = 0;  // number of the current use, from 1. Copies of an instance have 0 and don't belong to the pool.
  bool free = false;

  static inline ByObject<PooledInstance> all;
  void onAdded() override { all.add(*this); }
};

namespace {

bool isReusable(const SceneObject& object) {
  const Ref<Reusable> part = object.get<Reusable>();
  return !part || part->isReusable();
}

// Grouping is by name, so templates with the same name share one parent. The root itself serves if
// the template is gone.
GameObject freeParentFor(const GameObject& prefab, const GameObject& root) {
  if (!prefab || !root) return root;
  const GameObject freeParent = root->find(prefab->name);
  return freeParent ? freeParent : create(prefab->name, root);
}

}  // namespace

GameObject ObjectPool::doInstantiate(const GameObject& prefab) { return take(prefab, nullptr); }
GameObject ObjectPool::doInstantiate(const GameObject& prefab, Vec3 position, Quat rotation) {
  const Place place{position, rotation};
  return take(prefab, &place);
}

GameObject ObjectPool::take(const GameObject& prefab, const Place* place) {
  if (!isPooling || !prefab) return {};
  Stock& unused = stockOf(prefab);
  while (!unused.empty()) {
    const GameObject go = unused.back();
    unused.pop_back();
    if (!go) continue;  // destroyed outside the pool
    ++usingCount;
    pooledInstanceOf(go)->free = false;
    go->setParent(nullptr);
    if (place) {
      go->setPosition(place->position);
      go->setRotation(place->rotation);
    }
    go->setActive(true);
    return go;
  }
  const GameObject go = make(prefab, place ? *place : Place());
  if (pooledInstanceOf(go)) ++newCount;
  go->setActive(true);
  return go;
}

// Creates an instance. It joins the pool only if it is reusable.
GameObject ObjectPool::make(const GameObject& prefab, const Place& place) {
  const GameObject go = copy(prefab, place);
  if (!isReusable(*go)) return go;
  const Ref<PooledInstance> pooled = go->add<PooledInstance>();
  pooled->prefab = prefab;
  pooled->use = 1;
  createList.push_back(go);
  return go;
}

void ObjectPool::doDestroy(const GameObject& go) {
  if (!go) return;
  PooledInstance* const pooled = pooledInstanceOf(go);
  if (!pooled || !isReusable(*go)) return destroy(go);
  // A second return of a free instance stops here. Otherwise it would be in the stock twice and go
  // to two users.
  if (std::exchange(pooled->free, true)) return;
  // Voids delayed returns that are still waiting: one requested during use 1 no longer matches
  // once this makes it 2.
  ++pooled->use;
  go->setActive(false);
  if (!pooled->freeParent) pooled->freeParent = freeParentFor(pooled->prefab, poolRootObject);
  go->setParent(pooled->freeParent);
  stockOf(pooled->prefab).push_back(go);
}

void ObjectPool::doDestroy(const GameObject& go, float t) {
  // Objects outside the pool are recorded with 0, which still matches later, so they are destroyed
  // at that time.
  if (isPooling && go) usedEventList.push_back({gameClock().gameTime + double(t), go, useOf(go)});
}

void ObjectPool::onFrame() {
  const double now = gameClock().gameTime;
  // Runs backwards, so erasing entry i doesn't shift the entries still to be visited.
  for (std::size_t i = usedEventList.size(); i-- > 0;) {
    if (i >= usedEventList.size() || usedEventList[i].time > now) continue;  // handlers may empty the list
    const TimeEvent event = usedEventList[i];
    usedEventList.erase(usedEventList.begin() + std::ptrdiff_t(i));
    if (useOf(event.gameObject) == event.use) doDestroy(event.gameObject);
  }
}

void ObjectPool::Pool(const GameObject& prefab) {
  if (!prefab || int(stockOf(prefab).size()) >= GetMaxPoolCount()) return;
  // The return raises the new instance's use from 1 to 2 before its first user gets it. A template
  // that isn't reusable leaves nothing in the stock.
  doDestroy(make(prefab, {}));
}

void ObjectPool::ClearReuse() {
  // Waiting returns are settled early, because they may also concern objects outside the pool,
  // which createList doesn't hold.
  for (const TimeEvent& event : std::exchange(usedEventList, {}))
    if (useOf(event.gameObject) == event.use) doDestroy(event.gameObject);
  std::erase(createList, nullptr);
  // The copy keeps the loop valid if createList changes during a return. Instances that are
  // already free stay as they are.
  for (const GameObject& go : std::vector(createList)) doDestroy(go);
}

void ObjectPool::Dispose() {
  destroy(loadingprefabs);
  for (const GameObject& go : std::exchange(createList, {})) destroy(go);
  stocks.clear();
  usedEventList.clear();
  destroy(poolRootObject);
  IsInit = false;
}

void ObjectPool::init() {
  Dispose();
  poolRootObject = create("poolRootObject", &object());
  poolRootObject->setActive(false);
  loadingprefabs = object().add<LoadingPrefabs>();
}

ObjectPool::Stock& ObjectPool::stockOf(const GameObject& prefab) {
  // The slot is unique only among living objects, so the generation completes the key: slot 3,
  // generation 2 gives 3 * 2^32 + 2.
  return stocks[std::uint64_t(prefab.slot()) << 32 | prefab.generation()];
}

// nullptr if the pool did not create the instance.
ObjectPool::PooledInstance* ObjectPool::pooledInstanceOf(const GameObject& go) {
  PooledInstance* const pooled = PooledInstance::all.of(go);
  return pooled && pooled->use > 0 ? pooled : nullptr;
}

int ObjectPool::useOf(const GameObject& go) {
  const PooledInstance* const pooled = go ? pooledInstanceOf(go) : nullptr;
  return pooled ? pooled->use : 0;
}
