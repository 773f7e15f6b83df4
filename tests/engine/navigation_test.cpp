#include <gtest/gtest.h>

#include "engine/app/app.h"
#include "engine/physics/collider.h"
#include "engine/physics/floor.h"
#include "engine/physics/nav_agent.h"
#include "engine/physics/nav_obstacle.h"
#include "engine/scene/clock.h"
#include "engine/scene/world.h"

using namespace engine;

namespace {

struct NavigationTest : testing::Test {
  App app;

  Ref<Floor> floor(Vec3 center, Vec2 size) {
    const Ref<SceneObject> object = create("floor");
    object->setPosition(center);
    const Ref<Floor> made = object->add<Floor>();
    made->size = size;
    return made;
  }
  Ref<NavAgent> agent(Vec3 position) {
    const Ref<SceneObject> object = create("agent");
    object->setPosition(position);
    return object->add<NavAgent>();
  }
  // Waits until the agent has reached its destination, and returns how near it came to the point `beside` on its way.
  float walk(const Ref<NavAgent>& walker, Vec3 beside) {
    float nearest = 1000;
    EXPECT_TRUE(app.runUntil([&] {
      nearest = std::min(nearest, distance(walker->object().position(), beside));
      return !walker->hasPath();
    }));
    EXPECT_LT(distance(walker->object().position(), walker->destination()), 0.02f);
    return nearest;
  }
};

}  // namespace

TEST_F(NavigationTest, AgentWalksStopsAndWarps) {
  floor({0, 0, 0}, {40, 20});
  const Ref<NavAgent> walker = agent({-10, 0, 0});
  walker->speed = 3;
  EXPECT_FALSE(walker->hasPath());
  EXPECT_TRUE(walker->setDestination({10, 0, 0}));
  EXPECT_TRUE(walker->hasPath());
  app.runFor(2);
  EXPECT_NEAR(walker->object().position().x, -4, 1e-3f);
  EXPECT_NEAR(walker->object().euler().y, 90, 0.1f);

  walker->stopped = true;
  app.runFor(1);
  EXPECT_NEAR(walker->object().position().x, -4, 1e-3f);
  walker->stopped = false;
  walker->object().setPosition({0, 1.5f, 5});  // the agent continues from there, on the ground
  app.frame();
  EXPECT_EQ(walker->object().position().y, 0);
  EXPECT_NEAR(distance(walker->object().position(), {0, 0, 5}), 0.1f, 1e-3f);

  EXPECT_TRUE(walker->warp({5, 0, 5}));
  EXPECT_FALSE(walker->hasPath());
  setTimeScale(0);
  walker->setDestination({10, 0, 0});
  app.frames(3);
  EXPECT_EQ(walker->object().position(), Vec3(5, 0, 5));
}

TEST_F(NavigationTest, AgentDoesNothingOffFloorOrDisabled) {
  const Ref<NavAgent> walker = agent({0, 0, 0});
  EXPECT_FALSE(walker->isOnFloor());
  EXPECT_FALSE(walker->setDestination({1, 0, 0}));
  floor({0, 0, 0}, {10, 10});
  EXPECT_TRUE(walker->isOnFloor());
  walker->setEnabled(false);
  EXPECT_FALSE(walker->setDestination({1, 0, 0}));
  EXPECT_FALSE(walker->warp({1, 0, 0}));
  walker->setEnabled(true);
  walker->object().setPosition({30, 0, 0});
  EXPECT_FALSE(walker->isOnFloor());
  app.frame();
  EXPECT_EQ(walker->object().position(), Vec3(30, 0, 0));
}

TEST_F(NavigationTest, AgentWalksRoundObstacle) {
  floor({0, 0, 0}, {40, 20});
  const Ref<NavAgent> walker = agent({-8, 0, 0});
  const Ref<SceneObject> rock = create("rock");
  const Ref<NavObstacle> obstacle = rock->add<NavObstacle>();
  obstacle->radius = 2;
  walker->setDestination({8, 0, 0});
  EXPECT_NEAR(walk(walker, {0, 0, 0}), 2.5f, 0.15f);

  obstacle->setEnabled(false);
  walker->setDestination({-8, 0, 0});
  EXPECT_LT(walk(walker, {0, 0, 0}), 0.1f);
}

TEST_F(NavigationTest, CrowdsPassEachOther) {
  floor({0, 0, 0}, {40, 15});
  std::vector<Ref<NavAgent>> crowd;
  for (int i = 0; i < 20; ++i) {
    const float side = i % 2 ? 1.f : -1.f;
    crowd.push_back(agent({side * 15, 0, float(i / 2) * 1.2f - 6}));
    crowd.back()->setDestination({-side * 15, 0, float(i / 2) * 1.2f - 6});
  }
  EXPECT_TRUE(app.runUntil(
      [&] { return std::none_of(crowd.begin(), crowd.end(), [](const auto& a) { return a->hasPath(); }); }));
  EXPECT_LT(engine::gameClock().gameTime, 1.4f * 30 / 3.5f);
}

TEST_F(NavigationTest, AgentsWithSameWayWalkSideBySide) {
  floor({0, 0, 0}, {40, 15});
  const Ref<NavAgent> first = agent({-10, 0, 0}), second = agent({-10.1f, 0, 0.1f});
  for (const Ref<NavAgent>& walker : {first, second}) walker->setDestination({10, 0, 0});
  ASSERT_TRUE(app.runUntil([&] { return first->object().position().x > 7; }));
  EXPECT_GT(distance(first->object().position(), second->object().position()), 0.9f);
  EXPECT_TRUE(app.runUntil([&] { return !first->hasPath() && !second->hasPath(); }));
}

TEST_F(NavigationTest, StoppedAgentsMakeRoom) {
  floor({0, 0, 0}, {40, 15});
  const Vec3 goal(0, 0, 2);
  const Ref<NavAgent> first = agent({0, 0, 0}), second = agent({0.05f, 0, 0.1f});
  for (const Ref<NavAgent>& walker : {first, second}) {
    walker->setDestination(goal);
    walker->stopped = true;
  }
  app.runFor(2);
  const Vec3 place = first->object().position();
  EXPECT_GT(distance(place, second->object().position()), 0.9f);
  EXPECT_LE(distance(place, goal), 2);
  app.runFor(1);
  EXPECT_EQ(first->object().position(), place);
}

TEST_F(NavigationTest, AgentGetsThroughStandingCrowd) {
  floor({0, 0, 0}, {24, 15});
  struct Jam {
    Vec3 from, to;
    std::vector<Vec3> standing;
  };
  for (const Jam& jam : {Jam{{0.35f, 0, 7}, {4.47f, 0, 6.65f}, {{1.53f, 0, 6.17f}, {-1.65f, 0, 7}, {2.83f, 0, 6.87f}}},
                         Jam{{1.16f, 0, 7}, {5.13f, 0, 6.26f}, {{3.47f, 0, 7}, {-1.49f, 0, 6.74f}, {2.25f, 0, 6.17f}}},
                         Jam{{-0.27f, 0, 7}, {5.21f, 0, 6.37f}, {{2.34f, 0, 6.21f}, {0.88f, 0, 6.43f}}},
                         Jam{{0, 0, 0}, {3.45f, 0, 2}, {{0.98f, 0, 1.53f}, {2.45f, 0, -0.75f}}}}) {
    std::vector<Ref<NavAgent>> crowd{agent(jam.from)};
    for (const Vec3& place : jam.standing) crowd.push_back(agent(place));
    for (const Ref<NavAgent>& each : crowd) {
      each->radius = 0.8f;
      each->setDestination(jam.to);
      each->stopped = each != crowd.front();
    }
    EXPECT_TRUE(app.runUntil([&] { return distance(crowd.front()->object().position(), jam.to) < 1.5f; }, 5));
    for (const Ref<NavAgent>& each : crowd) destroy(&each->object());
  }
}

TEST_F(NavigationTest, CrowdPushesNoAgentThroughWall) {
  floor({0, 0, 0}, {40, 15});
  create("room")->add<BoxCollider>()->setHollow(true);
  findObject("room")->get<BoxCollider>()->setSize({10, 10, 15});
  const Ref<NavAgent> last = agent({4.4f, 0, 0});
  for (const Ref<NavAgent>& walker : {last, agent({4.2f, 0, 0.2f}), agent({4.2f, 0, -0.2f})}) {
    walker->setDestination({10, 0, 0});
    walker->stopped = true;
  }
  app.runFor(3);
  EXPECT_LE(last->object().position().x, 5 - last->radius + 0.01f);
}

TEST_F(NavigationTest, RoundFloorEndsAtItsRim) {
  for (const float radius : {20.f, 17.5f, 14.f}) {
    const Ref<Floor> arena = floor({5, 0, 5}, Vec2(2 * radius));
    arena->round = true;
    const Ref<NavAgent> walker = agent({5, 0, 5});
    walker->speed = 10;
    walker->setDestination(Vec3(5, 0, 5) + normalized(Vec3(1, 0, 1)) * (radius + 0.3f));
    EXPECT_TRUE(app.runUntil([&] { return !walker->hasPath(); }));
    EXPECT_NEAR(distance(walker->object().position(), Vec3(5, 0, 5)), radius - 0.5f, 0.01f);
    destroy(&walker->object());
    destroy(&arena->object());
  }
}
