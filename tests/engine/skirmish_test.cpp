// Integration test of what battles use: walking, clips with events, projectiles and their contacts.
#include <gtest/gtest.h>

#include <bit>

#include "engine/app/app.h"
#include "engine/motion/clip_player.h"
#include "engine/physics/body.h"
#include "engine/physics/contact.h"
#include "engine/physics/floor.h"
#include "engine/physics/nav_agent.h"
#include "engine/physics/nav_obstacle.h"
#include "engine/scene/world.h"

using namespace engine;

namespace {

struct Fighter : Component {
  LOCAL_COMPONENT(Fighter, Component)
  int hitPoints = 100;
  Ref<Fighter> enemy;

  void Throw(int damage);
  OPERATIONS(Throw)
};

struct Ball : Component {
  LOCAL_COMPONENT(Ball, Component)
  Ref<Fighter> thrower;
  int damage = 0;

  void onContact(const Contact& contact) override {
    const Ref<Fighter> hit = contact.object->get<Fighter>();
    if (!hit || hit == thrower) return;
    hit->hitPoints -= damage;
    destroy(Ref<SceneObject>(&object()));
  }
};

void Fighter::Throw(int damage) {
  const Ref<SceneObject> made = create("ball");
  made->setPosition(object().position() + Vec3(0, 1, 0));
  made->add<SphereCollider>()->trigger = true;
  const Ref<Ball> ball = made->add<Ball>();
  ball->thrower = this;
  ball->damage = damage;
  const Ref<Body> flight = made->add<Body>();
  flight->gravity = false;
  flight->velocity = normalized(enemy->object().position() - object().position()) * 12.f;
}

struct Course {
  std::vector<std::uint32_t> places;  // the bits of every position in every frame
  int hitPoints = 0;
  float nearestToRock = 1000;
};

Course fight() {
  App app;
  create("ground")->add<Floor>()->size = {30, 15};
  const Ref<SceneObject> rock = create("rock");
  rock->add<NavObstacle>()->radius = 1.5f;

  Clip attack;
  attack.name = "skill0";
  attack.length = 0.8f;
  attack.events = {{"Throw", 0.4f, 30}};

  std::vector<Ref<Fighter>> fighters;
  for (const float side : {-1.f, 1.f}) {
    const Ref<SceneObject> unit = create("unit");
    unit->setPosition({side * 8, 0, 0.3f});
    const Ref<CapsuleCollider> body = unit->add<CapsuleCollider>();
    body->setCenter({0, 1, 0});
    unit->add<Body>()->kinematic = true;
    unit->add<NavAgent>()->setDestination({side * -8, 0, 0.1f});
    unit->add<ClipPlayer>()->add(&attack);
    fighters.push_back(unit->add<Fighter>());
  }
  fighters[0]->enemy = fighters[1];
  fighters[1]->enemy = fighters[0];

  Course course;
  for (int frame = 0; frame < 240; ++frame) {
    if (frame == 165) fighters[0]->object().get<ClipPlayer>()->play("skill0");  // both have arrived
    app.frame();
    for (const Ref<SceneObject>& root : sceneRoots())
      root->visit(SceneObject::Search::All, [&](const SceneObject& o) {
        for (int axis = 0; axis < 3; ++axis) course.places.push_back(std::bit_cast<std::uint32_t>(o.position()[axis]));
        return false;
      });
    for (const Ref<Fighter>& f : fighters)
      course.nearestToRock = std::min(course.nearestToRock, distance(f->object().position(), rock->position()));
  }
  for (const Ref<Fighter>& f : fighters) EXPECT_FALSE(f->object().get<NavAgent>()->hasPath());
  course.hitPoints = fighters[1]->hitPoints;
  return course;
}

}  // namespace

TEST(SkirmishTest, RunIsDeterministic) {
  const Course first = fight();
  EXPECT_EQ(first.hitPoints, 70);
  EXPECT_GT(first.nearestToRock, 1.9f);
  // Objects of the second run have other addresses, which must change nothing.
  const std::unique_ptr<char[]> elsewhere(new char[12345]);
  const Course second = fight();
  EXPECT_EQ(second.hitPoints, 70);
  EXPECT_TRUE(first.places == second.places);
}
