/*
 * Checks the life of a singleton component: it is made on demand, survives a change of scene, is
 * replaced after a soft restart, and isn't made any more while the application quits. An instance
 * that already stands in the scene is used instead of a new one.
 */
#include "core/base/singleton.h"

#include "app/game_end.h"
#include "engine/scene/world.h"
#include "game_test.h"

using namespace engine;

namespace {

struct Counter : Singleton<Counter> {
  LOCAL_COMPONENT(Counter, Singleton<Counter>)
  int value = 0;
  Ref<Counter> reachedWhileMade;
  // Asks for the instance while it is still being made. This must return the same object and not
  // start a second one.
  void onCreated() override { reachedWhileMade = Instance(); }
};

// Requests a manager while the application quits.
struct Farewell : Component {
  LOCAL_COMPONENT(Farewell, Component)
  bool* reached = nullptr;
  void onDestroyed() override { *reached = bool(Counter::Instance()); }
};

using SingletonTest = GameTest;

}  // namespace

TEST_F(SingletonTest, InstanceSurvivesSceneLoad) {
  const Ref<Counter> made = Counter::Instance();
  made->value = 7;
  EXPECT_EQ(made->reachedWhileMade, made);
  EXPECT_NE(made->object().name.find("(singleton) "), std::string::npos);
  // The name must end with the type's name, whose length is 7.
  EXPECT_EQ(made->object().name.find("Counter") + 7, made->object().name.size());

  setSceneSource([](const std::string&, const GameObject&) { return true; });
  loadScene("next");
  EXPECT_EQ(Counter::Instance(), made);
  EXPECT_EQ(findAll<Counter>().size(), 1u);
}

TEST_F(SingletonTest, InstanceIsRecreatedAfterSoftRestart) {
  Counter::Instance()->value = 7;
  GameEnd::DestorySingletonAndGameStart();
  EXPECT_EQ(Counter::Instance()->value, 0);
}

TEST_F(SingletonTest, InstanceInSceneIsUsed) {
  const Ref<Counter> placed = create("placed")->add<Counter>();
  create("another")->add<Counter>();
  EXPECT_EQ(Counter::Instance(), placed);
  EXPECT_EQ(placed->object().name, "placed");
  // When the used instance is gone, the other one in the scene takes its place, and none is
  // created.
  destroy(placed->object());
  EXPECT_EQ(Counter::Instance()->object().name, "another");
}

TEST_F(SingletonTest, InstanceIsNullWhileQuitting) {
  // Starts as true, so the test also fails if onDestroyed is never called.
  bool reached = true;
  create("last")->add<Farewell>()->reached = &reached;
  app.reset();
  EXPECT_FALSE(reached);
}
