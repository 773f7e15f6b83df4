#include <gtest/gtest.h>

#include "engine/app/app.h"
#include "engine/physics/body.h"
#include "engine/physics/contact.h"
#include "engine/physics/queries.h"
#include "engine/scene/clock.h"
#include "engine/scene/world.h"

using namespace engine;

namespace {

struct Feeler : Component {
  LOCAL_COMPONENT(Feeler, Component)
  std::vector<std::string> felt;
  std::function<void()> then;

  void onContact(const Contact& contact) override {
    felt.push_back(contact.object->name);
    if (then) then();
  }
};

struct PhysicsTest : testing::Test {
  App app;
  PhysicsTest() { setTargetFrameRate(50); }  // one physics step a frame

  template <class Shape>
  Ref<Shape> make(const char* name, Vec3 position) {
    const Ref<SceneObject> object = create(name);
    object->setPosition(position);
    return object->add<Shape>();
  }
  Ref<BoxCollider> box(const char* name, Vec3 position, Vec3 size) {
    const Ref<BoxCollider> made = make<BoxCollider>(name, position);
    made->setSize(size);
    return made;
  }
  Ref<Body> body(const Ref<Collider>& collider) {
    const Ref<Body> made = collider->object().add<Body>();
    made->gravity = false;
    return made;
  }
};

std::string names(const std::vector<Hit>& hits) {
  std::string text;
  for (const Hit& hit : hits) text += hit.collider->object().name + " ";
  return text;
}

}  // namespace

// A sphere cast agrees with many small steps of the same sphere.
TEST_F(PhysicsTest, CastsAreExact) {
  const Ref<BoxCollider> turned = box("box", {3, 1, 0}, {2, 1, 3});
  turned->object().setRotation(fromEuler(20, 50, 10));
  const Ref<CapsuleCollider> capsule = make<CapsuleCollider>("capsule", {3, 1, 0});
  capsule->object().setRotation(fromEuler(0, 0, 60));
  const Ref<SphereCollider> sphere = make<SphereCollider>("sphere", {3, 1, 0});
  sphere->object().setLocalScale(Vec3(2));
  const Ref<BoxCollider> room = box("room", {3, 1, 0}, {9, 8, 7});
  room->setHollow(true);

  for (const Ref<Collider>& collider :
       {Ref<Collider>(turned), Ref<Collider>(capsule), Ref<Collider>(sphere), Ref<Collider>(room)})
    for (int i = 0; i < 150; ++i) {
      const Vec3 from{float(i % 7) - 1, float(i % 5) - 1, float(i % 11) - 5};
      const Vec3 direction = normalized(Vec3(float(i % 13) - 5, float(i % 3) - 1, float(i % 17) - 8));
      const Solid solid = collider->solid();
      const std::optional<float> hit = solid.cast(from, 0.3f, direction, 12);
      float stepped = 0;
      while (stepped < 12 && solid.gapFrom(from + direction * stepped).distance > 0.3f) stepped += 0.02f;
      if (stepped >= 12) {  // it may still have been grazed between two steps
        EXPECT_TRUE(!hit || solid.gapFrom(from + direction * *hit).distance < 0.301f) << collider->object().name << i;
      } else {
        ASSERT_TRUE(hit) << collider->object().name << i;
        EXPECT_NEAR(*hit, stepped, 0.021f) << collider->object().name << i;
      }
    }
}

TEST_F(PhysicsTest, QueriesSortHitsAndFollowMoves) {
  const Ref<SphereCollider> own = make<SphereCollider>("own", {0, 0, 0});
  const Ref<SphereCollider> far = make<SphereCollider>("far", {6, 0, 0});
  const Ref<CapsuleCollider> near = make<CapsuleCollider>("near", {3, 0, 0});
  const auto cast = [] { return sphereCast({0, 0, 0}, 0.5f, {2, 0, 0}, 10); };
  EXPECT_EQ(names(cast()), "own near far ");
  EXPECT_EQ(cast()[0].distance, 0);
  EXPECT_NEAR(cast()[1].distance, 2, 1e-5f);
  EXPECT_EQ(names(rayCast({{0, 9, 0}, {0, -1, 0}})), "own ");

  far->object().setPosition({2, 0, 0});
  EXPECT_EQ(names(cast()), "own far near ");
  near->setRadius(2.4f);
  EXPECT_EQ(names(cast()), "own near far ");
  far->object().layer = ignoreRaycastLayer;
  near->setEnabled(false);
  EXPECT_EQ(names(cast()), "own ");
  EXPECT_EQ(overlapSphere({0, 1, 0}, 0.5f).size(), 1u);
  EXPECT_EQ(overlapSphere({0, 1.1f, 0}, 0.5f).size(), 0u);
  EXPECT_EQ(own->closestPoint({0, 3, 0}), Vec3(0, 0.5f, 0));
  EXPECT_EQ(near->bounds().extents, Vec3(2.4f));
}

TEST_F(PhysicsTest, RayHitsBoxAtEveryAngle) {
  box("floor", {0, -0.5f, 0}, {2, 1, 2});
  int missed = 0;
  for (int step = 0; step < 200; ++step) {
    const Vec3 eye(3, 7.4f, -0.2f * float(step));
    missed += rayCast({eye, -eye}).size() == 0;
  }
  EXPECT_EQ(missed, 0);
}

TEST_F(PhysicsTest, BodiesMoveUntilTheyHitWalls) {
  const Ref<Body> runner = body(make<SphereCollider>("runner", {0, 0, 0}));
  runner->velocity = {42, 0, 0};
  app.frames(25);
  EXPECT_NEAR(runner->object().position().x, 21, 1e-4f);

  const Ref<BoxCollider> field = box("field", {0, 0, 0}, {60, 100, 20});
  field->setHollow(true);
  runner->velocity = {42, 0, 21};  // along one wall into the corner
  app.frames(50);
  EXPECT_NEAR(runner->object().position().x, 29.5f, 1e-4f);
  EXPECT_NEAR(runner->object().position().z, 9.5f, 1e-4f);

  runner->gravity = true;
  runner->frozen = Body::PositionX;
  runner->velocity = {-5, 0, 0};
  box("floor", {0, -5, 0}, {100, 1, 100});
  runner->addForce({0, 100, 0});
  app.frame();
  EXPECT_GT(runner->object().position().y, 0);
  app.frames(100);
  EXPECT_NEAR(runner->object().position().y, -4, 1e-3f);
  EXPECT_NEAR(runner->object().position().x, 29.5f, 1e-4f);
}

TEST_F(PhysicsTest, ContactsAreReportedToBothObjects) {
  const Ref<SphereCollider> unit = make<SphereCollider>("unit", {0, 0, 0});
  body(unit);
  const Ref<Feeler> felt = unit->object().add<Feeler>();
  const Ref<BoxCollider> arrow = box("arrow", {-5, 0, 0}, {0.2f, 0.2f, 1});
  arrow->trigger = true;
  const Ref<Feeler> hits = arrow->object().add<Feeler>();
  box("floor", {0, -1, 0}, {50, 1, 50});
  box("pillar", {0, 0, 4}, {1, 9, 1})->object().add<Feeler>()->then = [] { FAIL() << "scenery hears of scenery"; };
  app.frames(2);
  felt->felt.clear();

  arrow->object().setPosition({-0.5f, 0, 0});
  app.frames(2);
  EXPECT_EQ(hits->felt, (std::vector<std::string>{"unit", "unit"}));
  EXPECT_EQ(std::count(felt->felt.begin(), felt->felt.end(), "arrow"), 2);

  // An object that a handler deactivates gets no further contacts.
  body(make<SphereCollider>("other", {0, 0.1f, 0}));
  hits->then = [&] { arrow->object().setActive(false); };
  hits->felt.clear();
  app.frame();
  EXPECT_EQ(hits->felt, std::vector<std::string>{"unit"});

  arrow->object().setActive(true);
  hits->felt.clear();
  unit->object().layer = 8;
  arrow->object().layer = 17;
  setLayersMeet(8, 17, false);
  app.frames(2);
  EXPECT_EQ(hits->felt, std::vector<std::string>{"other"});

  hits->felt.clear();
  arrow->object().setActive(true);
  arrow->object().layer = 8;
  setLayersMeet(8, 8, false);
  app.frames(2);
  EXPECT_EQ(hits->felt, std::vector<std::string>{"other"});
}

TEST_F(PhysicsTest, RoundWallStopsBodiesAndLetsThemSlide) {
  const Ref<RoundWall> wall = make<RoundWall>("wall", {0, 0, 0});
  wall->setRadius(14);
  const Vec3 diagonal = normalized(Vec3(1, 0, 1));
  EXPECT_NEAR(sphereCast({0, 0, 0}, 1, diagonal, 50)[0].distance, 13, 1e-3f);
  EXPECT_NEAR(sphereCast(diagonal * 18.f, 1, -diagonal, 50)[0].distance, 3, 1e-3f);
  EXPECT_TRUE(sphereCast({0, 0, 0}, 1, diagonal, 12).empty());
  EXPECT_LT(distance(wall->closestPoint(diagonal * 9.f), diagonal * 14.f), 1e-3f);

  const Ref<Body> ball = body(make<SphereCollider>("ball", {0, 0, 12}));
  const Ref<Feeler> felt = ball->object().add<Feeler>();
  ball->gravity = false;
  app.frames(2);
  EXPECT_TRUE(felt->felt.empty());
  for (int step = 0; step < 600; ++step) {
    ball->velocity = {10, 0, 0};
    app.frame();
    ASSERT_LT(length(ball->object().position()), 13.51f);
  }
  EXPECT_LT(distance(ball->object().position(), Vec3(13.5f, 0, 0)), 0.1f);
  EXPECT_FALSE(felt->felt.empty());
}
