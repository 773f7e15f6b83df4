/*
 * Tests three ways of reusing things: Pool for plain objects, ObjectPool for scene objects made
 * from templates, and MemoryPool for the rows of a list. The main rule is that nothing is handed
 * out twice at the same time, whether it is returned repeatedly, late, or while someone still
 * refers to it. Free scene objects wait below a root object of the pool, where the fixture counts
 * them.
 */
#include "core/base/pool.h"

#include "battle/fx/fx_effect.h"
#include "core/assets/object_pool.h"
#include "core/ui/memory_pool.h"
#include "engine/scene/world.h"
#include "game_test.h"

using namespace engine;

namespace {

// Takes an instance from the pool when its own object is disabled.
struct LastWords : Component {
  LOCAL_COMPONENT(LastWords, Component)
  GameObject prefab;
  // Static, because the component is gone by the time the test looks at the instance.
  static inline GameObject left;
  void onDisabled() override { left = ObjectPool::Instance()->doInstantiate(prefab); }
};

struct ObjectPoolTest : GameTest {
  Ref<ObjectPool> pool = ObjectPool::Instance();
  GameObject spark = create("spark", templateRoot());

  // Number of free instances.
  int waiting() const {
    const GameObject root = pool->object().find("poolRootObject");
    int count = 0;
    // The root has one child per kind of instance, with the free ones below it. Instances in use
    // are elsewhere and aren't counted.
    for (int kind = 0; kind < root->childCount(); ++kind) count += root->child(kind)->childCount();
    return count;
  }
};

}  // namespace

TEST(PoolTest, ReusesObjectReturnedLast) {
  Pool<int> pool;
  std::shared_ptr<int> first = pool.NEW(), second = pool.NEW();
  const int* const address = second.get();
  pool.DELETE(std::move(first));
  pool.DELETE(std::move(second));
  const std::shared_ptr<int> again = pool.NEW();
  // `second` was returned last, so it comes back first.
  EXPECT_EQ(again.get(), address);
  EXPECT_EQ(pool.GetNewCount(), 2);
  EXPECT_EQ(pool.GetUsedCount(), 1);
  PoolManager::Instance().Dispose();
  EXPECT_EQ(pool.GetNewCount(), 0);
  // The caller shares ownership, so the object survives the disposal of the pools.
  EXPECT_EQ(*again, 0);
}

TEST(PoolTest, ObjectsInUseAreNotHandedOutAgain) {
  Pool<int> pool;
  std::shared_ptr<int> item = pool.NEW();
  pool.DELETE(item);  // `item` still refers to the object
  EXPECT_NE(pool.NEW(), item);

  // Remembered here because the second return below empties `item`.
  const int* const address = item.get();
  pool.DELETE(item);
  // The same object is returned twice, but must be handed out once; the other request gets a
  // different one.
  pool.DELETE(std::move(item));
  const std::shared_ptr<int> one = pool.NEW(), other = pool.NEW();
  EXPECT_NE(one, other);
  EXPECT_EQ(one.get(), address);
}

TEST_F(ObjectPoolTest, InstancesAreReused) {
  const GameObject first = pool->doInstantiate(spark, {1, 2, 3}, noRotation);
  EXPECT_TRUE(first->activeInTree());
  EXPECT_EQ(first->name, "spark(Clone)");
  EXPECT_EQ(first->position(), Vec3(1, 2, 3));
  pool->doDestroy(first);
  EXPECT_FALSE(first->activeInTree());
  EXPECT_EQ(waiting(), 1);
  EXPECT_EQ(pool->doInstantiate(spark), first);
  // Without a position argument, a reused instance keeps its last one.
  EXPECT_EQ(first->position(), Vec3(1, 2, 3));
  EXPECT_FALSE(first->parent());
  EXPECT_EQ(pool->newCount, 1);
  EXPECT_EQ(pool->usingCount, 1);

  // Neither object is known to the pool, not even the copy of a pooled instance, so both are
  // destroyed instead of kept. An empty reference is ignored.
  const GameObject foreign = create("foreign"), copied = copy(first);
  for (const GameObject& other : {foreign, copied, GameObject()}) pool->doDestroy(other);
  EXPECT_FALSE(foreign);
  EXPECT_FALSE(copied);
  EXPECT_FALSE(pool->doInstantiate({}));
}

TEST_F(ObjectPoolTest, ReusedInstanceHasOriginalScale) {
  const GameObject giant = create("giant"), go = pool->doInstantiate(spark);
  // Going back to the pool from a parent three times as large must not leave a changed scale
  // behind.
  giant->setLocalScale(Vec3(3));
  go->setParent(giant);
  pool->doDestroy(go);
  EXPECT_EQ(pool->doInstantiate(spark)->scale(), Vec3(1));
}

TEST_F(ObjectPoolTest, DelayedReturnIsIgnoredAfterReuse) {
  const GameObject go = pool->doInstantiate(spark);
  // This return is still pending when the instance goes back at once, twice. One entry may result
  // from the three calls.
  pool->doDestroy(go, 0.1f);
  pool->doDestroy(go);
  pool->doDestroy(go);
  EXPECT_EQ(waiting(), 1);

  EXPECT_EQ(pool->doInstantiate(spark), go);  // the instance is in use again
  EXPECT_NE(pool->doInstantiate(spark), go);
  // The time of the first, delayed return passes here. It belongs to the earlier use and must not
  // take the instance away.
  app->runFor(0.5f);
  EXPECT_TRUE(go->activeInTree());

  pool->doDestroy(go, 0.1f);
  app->runFor(0.05f);
  EXPECT_TRUE(go->activeInTree());
  app->runFor(0.1f);
  EXPECT_FALSE(go->activeInTree());
}

TEST_F(ObjectPoolTest, InstancesAreWithheldDuringSceneLoad) {
  const GameObject go = pool->doInstantiate(spark);
  pool->isPooling = false;
  EXPECT_FALSE(pool->doInstantiate(spark));
  // With pooling off, a return is ignored as well, so the instance stays active.
  pool->doDestroy(go, 0);
  app->frames(2);
  EXPECT_TRUE(go->activeInTree());
  for (int i = 0; i < 6; ++i) pool->Pool(spark);
  // Stocking up stops at five free instances.
  EXPECT_EQ(waiting(), 5);
  pool->init();
  // init destroys instances that are still in use, too.
  EXPECT_FALSE(go);
  pool->IsInit = true;
  for (int i = 0; i < 3; ++i) pool->Pool(spark);
  // Once IsInit is set, one free instance is the limit.
  EXPECT_EQ(waiting(), 1);
}

TEST_F(ObjectPoolTest, TrailsAreNotReused) {
  // A trail is neither stocked in advance nor kept on its return: it is destroyed when its delay
  // is over.
  spark->add<FxEffect>()->IsTrail = true;
  const GameObject go = pool->doInstantiate(spark);
  pool->Pool(spark);
  EXPECT_EQ(waiting(), 0);
  pool->doDestroy(go, 0.1f);
  app->runFor(0.2f);
  EXPECT_FALSE(go);
}

TEST_F(ObjectPoolTest, ClearReuseReturnsAllInstances) {
  std::vector<GameObject> all;
  for (int i = 0; i < 3; ++i) all.push_back(pool->doInstantiate(spark));
  pool->doDestroy(all[0]);
  pool->doDestroy(all[1], 5);
  // Takes all[0] out again, so at ClearReuse one instance is reused, one waits for its delayed
  // return and one no longer exists.
  pool->doInstantiate(spark);
  destroy(all[2]);
  pool->ClearReuse();
  EXPECT_EQ(waiting(), 2);
  EXPECT_FALSE(all[0]->activeInTree() || all[1]->activeInTree());
}

TEST_F(ObjectPoolTest, InstanceCreatedDuringInitCanBeReturned) {
  pool->doInstantiate(spark)->add<LastWords>()->prefab = create("smoke", templateRoot());
  // init destroys the spark, whose onDisabled takes a new instance while the pool is still
  // clearing up. That instance must survive and stay known to the pool.
  pool->init();
  ASSERT_TRUE(LastWords::left);
  pool->doDestroy(LastWords::left);
  EXPECT_EQ(waiting(), 1);
}

TEST_F(ObjectPoolTest, MemoryPoolReusesRows) {
  const Ref<MemoryPool> rows = create("list")->add<MemoryPool>();
  // Without a template there is nothing to copy, so requests come back empty.
  rows->Create({}, 3, {});
  EXPECT_FALSE(rows->AddItem({}));
  EXPECT_FALSE(rows->NewItem());
  const GameObject contents = create("contents");
  rows->Create(spark, 3, contents);
  EXPECT_EQ(contents->childCount(), 3);
  EXPECT_TRUE(rows->Items().empty());
  // Three rows are in stock, and the fourth is made on demand.
  for (int i = 0; i < 4; ++i) {
    const GameObject row = rows->NewItem();
    EXPECT_EQ(row, contents->child(i));
  }
  // The doubled suffix shows that the extra row is a copy of an existing row, not of the template.
  EXPECT_EQ(contents->child(3)->name, "spark(Clone)(Clone)");

  EXPECT_TRUE(rows->RemoveItem(contents->child(1)));
  EXPECT_FALSE(rows->RemoveItem(spark));
  EXPECT_FALSE(rows->RemoveItem({}));
  EXPECT_EQ(rows->Items().size(), 3u);
  // The removed row is the one that is free, so it is used again at its old place in the list.
  EXPECT_EQ(rows->NewItem(), contents->child(1));
  rows->ClearItem();
  // ClearItem hides the rows and keeps them for later, while Dispose destroys them.
  EXPECT_FALSE(contents->child(0)->active());
  rows->Dispose();
  EXPECT_EQ(contents->childCount(), 0);
}
